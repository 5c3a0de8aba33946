#pragma once

#include <map>
#include <string>
#include <string_view>

namespace server {

// What goes wrong on purpose, so that tests see how a client takes it. Each fault waits for the request that it names
// and happens once; without a request the next one will do.
//
//   refuse-login=202   log-in is refused with this code and a text
//   kick=0             the client is thrown out with this reason
//   silent             nothing is answered any more, not even pings
//   silent=start_match this request is never answered
//   error=start_match  it is answered with an error
//   paused=start_match it is refused because matches are switched off
//   repeat=start_match its events are sent twice with the same number
//   cut-before=...     the line is cut before the request is worked on
//   cut-after=...      the request is worked on, then the line is cut without an answer
//   tech-win=...       after this request the opponent gives up the match that runs
class Faults {
public:
    void Set(std::string_view text) {  // As above.
        const size_t sign = text.find('=');
        _faults[std::string(text.substr(0, sign))] = sign == text.npos ? "" : text.substr(sign + 1);
    }
    void Clear() { _faults.clear(); }

    bool Take(std::string_view fault, std::string_view request) {
        const auto found = _faults.find(fault);
        if (found == _faults.end() || (!found->second.empty() && found->second != request)) return false;
        _faults.erase(found);
        return true;
    }
    // Faults with a number.
    const std::string* Find(std::string_view fault) const {
        const auto found = _faults.find(fault);
        return found == _faults.end() ? nullptr : &found->second;
    }
    void Drop(std::string_view fault) {
        if (const auto found = _faults.find(fault); found != _faults.end()) _faults.erase(found);
    }

private:
    std::map<std::string, std::string, std::less<>> _faults;
};

}  // namespace server
