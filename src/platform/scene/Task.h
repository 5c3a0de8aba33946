#pragma once

#include "base/Weak.h"

#include <coroutine>
#include <exception>
#include <functional>
#include <list>
#include <utility>

namespace platform {

class Tasks;

// What a task waits for.
struct Wait {
    enum Kind { FRAME, FRAME_END, SECONDS, CONDITION } kind = FRAME;
    double seconds = 0;
    std::function<bool()> condition;
};
inline Wait NextFrame() { return {}; }
inline Wait EndOfFrame() { return {Wait::FRAME_END, 0, nullptr}; }
inline Wait Seconds(double seconds) { return {Wait::SECONDS, seconds, nullptr}; }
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

// Runs tasks for their owners; a task ends with its owner.
class Tasks {
public:
    struct Running : Target {
        Running(Target* owner, Task task) : owner(owner), task(std::move(task)), top(this->task._handle) {}
        Weak<Target> owner;
        Task task;
        Task::Handle top;
        Wait wait;
        double due = 0;
        bool stopped = false, active = false;
    };
    using Id = Weak<Running>;

    Id Start(Target* owner, Task task) {  // Runs up to its first wait at once.
        Running& running = _all.emplace_back(owner, std::move(task));
        running.top.promise().top = &running.top;
        running.top.promise().wait = &running.wait;
        Id id(&running);
        Resume(running);
        return id;
    }
    void Stop(const Id& id) {
        if (id) id->stopped = true;
    }
    void StopAll(const Target* owner) {
        for (Running& r : _all)
            if (r.owner.Get() == owner) r.stopped = true;
    }

    void Run(bool frameEnd) {
        const size_t count = _all.size();  // Those started meanwhile wait for the next frame.
        size_t i = 0;
        for (auto r = _all.begin(); r != _all.end() && i < count; ++i) {
            if (!r->stopped && r->owner && IsDue(*r, frameEnd)) Resume(*r);
            const bool over = (r->stopped || !r->owner || !r->top) && !r->active;
            r = over ? _all.erase(r) : std::next(r);
        }
    }
    double now = 0;

private:
    bool IsDue(const Running& r, bool frameEnd) const {
        if ((r.wait.kind == Wait::FRAME_END) != frameEnd) return false;
        return r.wait.kind == Wait::SECONDS ? r.due <= now : r.wait.kind != Wait::CONDITION || r.wait.condition();
    }
    void Resume(Running& r) {
        r.active = true;  // It may stop itself; it must not be destroyed while it runs.
        do {
            r.wait.kind = Wait::FRAME;
            const auto before = r.top;
            r.top.resume();
            if (r.top == before) break;  // It waits; otherwise an inner task began or ended: go on there.
        } while (r.top && !r.stopped);
        r.active = false;
        r.due = now + r.wait.seconds;
        if (!r.top)
            if (auto error = r.task._handle.promise().error) try {
                    std::rethrow_exception(error);
                } catch (...) { LogTask(); }
    }
    static void LogTask();
    std::list<Running> _all;
};

}  // namespace platform
