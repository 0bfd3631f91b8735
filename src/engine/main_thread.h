#pragma once

#include <functional>

namespace engine {

// Queues a function for the main thread, which runs it at its next fixed step. Any thread may call.
void onMainThread(std::function<void()> function);

// Runs what was queued so far; the main loop calls this at every fixed step.
void runHandedOver();

// Forgets what is queued: the one it was meant for has gone.
void dropHandedOver();

// The thread that runs the scene; the first that asks, unless `becomeMainThread` was called.
bool isMainThread();
void becomeMainThread();

}  // namespace engine
