#pragma once

#include "engine/component.h"

namespace engine {

// What the pointer finds there: the frontmost object that catches it, or a control close by; before it those
// that only look.
std::vector<Object*> hitAt(Vec2 screen);

// Who of them answers to one of the calls: from each upward the first that does; a control ends the search.
List<Object> answering(const std::vector<Object*>& hit, std::initializer_list<Call> calls);

bool isIn(const Object& object, const Object& other);  // is that, or stands below it

// Tells an object's components, then runs what the scene gives to the event.
void tell(Object& object, Call call, const Pointer& pointer);

}  // namespace engine
