#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Object;

// One use of a template, or the scene itself: a room for names. An object's name belongs to the file that it
// is written in, so the insides of two copies never meet.
struct Copy {
  Object* root = nullptr;
  Copy* outer = nullptr;  // what the copy itself is written in
};

// The objects of that name in one copy, in the order they were made.
const std::vector<Object*>& named(const Copy* copy, std::string_view name);
void addName(const Copy* copy, Object& object);
void dropName(const Copy* copy, Object& object);

// The object that a scene file means by a name at `from`: below it (the nearest level first), else in the
// copy it stands in, then outward to the scene; there the name must be unique. Null when there is none, and
// why.
Object* lookUp(Object& from, std::string_view name, std::string& fault);

}  // namespace engine
