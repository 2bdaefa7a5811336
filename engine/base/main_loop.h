// How other threads hand their results to the main loop.
#pragma once

#include <atomic>
#include <functional>

namespace engine {

// From any thread: runs the call on the main loop, in the next frame's hand-over, in the order of the calls.
void OnMainLoop(std::function<void()> call);

bool IsMainLoop();  // whether this is its thread: the program's first

// The main loop's side: runs what was handed over before this call. Each call is guarded.
void RunHandOver();

// What other threads are doing for the game: jobs of workers, requests. A headless run, whose own time flies, waits for it.
extern std::atomic<int> g_workElsewhere;

}  // namespace engine
