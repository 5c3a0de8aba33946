#pragma once

#include "base/Namespaces.h"

#include <future>

namespace base {

// Set where the game's clock is not the real one: the same play must then take the same frames on every machine.
inline bool framesWaitForThreads = false;

// How a frame asks whether work beside the frame loop is done.
template <class T>
bool IsReady(const std::future<T>& work) {
    if (framesWaitForThreads) work.wait();
    return work.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

}  // namespace base
