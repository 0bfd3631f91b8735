#pragma once

#include <functional>

namespace engine {

// Queues a function for the main thread, which runs it at its next fixed step. Any thread may call.
void onMainThread(std::function<void()> function);

// Runs what was queued so far; the main loop calls this at every fixed step.
void runMainThreadQueue();

// Drops all queued functions. Called at the end of a program, when the scene has been cleared.
void dropMainThreadQueue();

// Whether this is the thread that runs the scene: the first one that asked, unless `becomeMainThread` was
// called.
bool isMainThread();
void becomeMainThread();

}  // namespace engine
