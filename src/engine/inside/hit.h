#pragma once

#include "engine/component.h"

namespace engine {

// The objects that a pointer hits, the frontmost first: those with pointer="see" that nothing covers, then
// the one that catches it, or a control close by.
std::vector<Object*> hitAt(Vec2 screen);

// For each object hit, the nearest one from it upward that reacts to any of the calls. A control ends the
// search.
List<Object> answering(const std::vector<Object*>& hit, std::initializer_list<Call> calls);

bool isIn(const Object& object, const Object& other);  // whether it is `other`, or below it

// Makes the call on an object's components, then runs the scene's actions for that event.
void tell(Object& object, Call call, const Pointer& pointer);

}  // namespace engine
