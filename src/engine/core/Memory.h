#pragma once
#include <cstdint>

/// The heap of all that C++ makes. Under the sanitizers, which keep one of their own, it always tells 0.
namespace Memory {
/// How many bytes are in use.
int64_t Used();
/// How many bytes this thread has ever asked for; they don't fall.
int64_t Taken();
/// Lets the system's heap, which C libraries use, keep large buffers for the next time. A renderer in software asks for
/// them in each frame, and would spend a third of its time on fetching them anew, page by page.
void KeepLargeBuffers();
/// Gives back to the system what stands empty.
void Trim();
}  // namespace Memory
