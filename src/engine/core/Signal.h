#pragma once

#include <functional>
#include <utility>
#include <vector>

namespace engine {

// A notification within one generation. Handlers are called in the order in which they were added: some draw from the
// match's random stream. What they throw ends the generation, unlike with the events of the user interface.
template <class... Args>
class Signal {
public:
    using Handler = std::function<void(Args...)>;

    void Add(Handler handler) { _handlers.push_back(std::move(handler)); }
    void Raise(Args... args) const {
        for (const Handler& handler : _handlers) handler(args...);
    }

private:
    std::vector<Handler> _handlers;
};

}  // namespace engine
