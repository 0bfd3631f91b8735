#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Object;

// A scope for names: one use of a template, or the scene itself. An object's name belongs to the file that
// the object is written in, so names in two copies never clash.
struct Copy {
  Object* root = nullptr;
  Copy* outer = nullptr;  // the scope that the copy itself is written in
};

// The objects of that name in one copy, in the order they were made.
const std::vector<Object*>& named(const Copy* copy, std::string_view name);
void addName(const Copy* copy, Object& object);
void dropName(const Copy* copy, Object& object);

// The object that a scene file means by a name at `from`: below it (the nearest level first), else in the
// copy it stands in, then outward to the scene; there the name must be unique. When there is none, returns
// null and sets `fault` to the reason.
Object* lookUp(Object& from, std::string_view name, std::string& fault);

}  // namespace engine
