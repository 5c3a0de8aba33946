#pragma once

#include "base/Weak.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <utility>

namespace platform {

// What a task waits for. Everything takes at least until the next frame, but for the end of this one.
struct Wait {
    enum Kind { FRAME, FRAME_END, SECONDS, REAL_SECONDS, CONDITION } kind = FRAME;
    double seconds = 0;
    std::function<bool()> condition;
};
inline Wait NextFrame() { return {}; }
inline Wait EndOfFrame() { return {Wait::FRAME_END, 0, nullptr}; }  // After drawing.
inline Wait Seconds(double seconds) { return {Wait::SECONDS, seconds, nullptr}; }
inline Wait RealSeconds(double seconds) { return {Wait::REAL_SECONDS, seconds, nullptr}; }  // Whatever the time scale.
// g++ 12 destroys twice what a co_await expression builds in place: lambdas that capture strings, Weaks and the like,
// and braces. Give such a thing a name in the line before; here the compiler checks it.
template <class F>
Wait Until(F&& condition) {
    static_assert(std::is_lvalue_reference_v<F> || std::is_trivially_destructible_v<F>, "name this lambda first");
    return {Wait::CONDITION, 0, std::forward<F>(condition)};
}

// A function that goes on over many frames: `Task Window::Greet(std::string name) { co_await Seconds(1); ... }`.
// Take parameters by value, and never make a capturing lambda a task: both would be gone at the first wait.
class [[nodiscard]] Task {
public:
    struct promise_type {
        Task get_return_object() { return Task(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        struct Final {
            bool await_ready() noexcept { return false; }
            void await_suspend(std::coroutine_handle<promise_type> h) noexcept { *h.promise().top = h.promise().outer; }
            void await_resume() noexcept {}
        };
        Final final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }

        struct Pause {
            Wait wait;
            bool await_ready() { return false; }
            void await_suspend(std::coroutine_handle<promise_type> h) { *h.promise().wait = std::move(wait); }
            void await_resume() {}
        };
        struct Inner;  // Another task, run to its end.
        Pause await_transform(Wait wait) { return {std::move(wait)}; }
        Inner await_transform(Task task);

        std::coroutine_handle<promise_type>* top = nullptr;  // The innermost of a chain runs.
        Wait* wait = nullptr;
        std::coroutine_handle<promise_type> outer;
        std::exception_ptr error;
    };
    using Handle = std::coroutine_handle<promise_type>;

    Task(Task&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    Task& operator=(Task&&) = delete;
    ~Task() {
        if (_handle) _handle.destroy();
    }

private:
    friend class Tasks;
    explicit Task(Handle handle) : _handle(handle) {}
    Handle _handle;
};

struct Task::promise_type::Inner {
    Task task;
    bool await_ready() { return false; }
    void await_suspend(std::coroutine_handle<promise_type> h) {
        auto& inner = task._handle.promise();
        inner.top = h.promise().top;
        inner.wait = h.promise().wait;
        inner.outer = h;
        *inner.top = task._handle;
    }
    void await_resume() {
        if (auto error = task._handle.promise().error) std::rethrow_exception(error);
    }
};
inline Task::promise_type::Inner Task::promise_type::await_transform(Task task) { return {std::move(task)}; }

}  // namespace platform
