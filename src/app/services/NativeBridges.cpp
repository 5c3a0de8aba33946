#include "app/services/NativeBridges.h"

#include "app/Game.h"
#include "base/KeptFiles.h"
#include "platform/scene/World.h"
#include "platform/storage/Preferences.h"

namespace client {

namespace {
constexpr std::string_view KEY_CHAIN_KIND = "tovik-keys";
constexpr int KEY_CHAIN_FORMAT = 1;
}  // namespace

const Registered<iOSBridge> registeredIOSBridge("iOSBridge");

iOSBridge& iOSBridge::create(const std::string& name) { return Game::World().Root().AddChild(name).Add<iOSBridge>(); }
void iOSBridge::removeInstance() { GetObject().Destroy(); }

void iOSBridge::addCallback(const std::string& tag, Callback callback) {
    if (!_callbacks.emplace(tag, std::move(callback)).second) throw std::logic_error("a second callback for " + tag);
}

void iOSBridge::callString(const std::string& text) {
    const size_t open = text.find('('), close = text.rfind(')');
    if (close == text.npos || open > close)
        return Log(LogLevel::Error, "iOSBridge error: cant find passed string in tag: " + text);
    Invoke(text.substr(0, open), text.substr(open + 1, close - open - 1));
}

void iOSBridge::Invoke(const std::string& tag, const std::string& value) {
    const auto found = _callbacks.find(tag);
    if (found == _callbacks.end()) return Log(LogLevel::Error, "iOSBridge error: cant find tag: " + tag);
    Callback(found->second)(value);  // A copy: it may remove itself.
}

std::filesystem::path KeyChainBinding::SavePath() { return Game::Preferences().Folder() / "keyChainStore.dat"; }

void KeyChainBinding::SetKeyChainData(const Record& record) {
    try {
        GetKeyChainData();
    } catch (const std::runtime_error&) { SetAside(SavePath()); }
    ReplaceFile(SavePath(), Seal(KEY_CHAIN_KIND, {KEY_CHAIN_FORMAT, record.applicationKey + "|" + record.data}));
}

KeyChainBinding::Record KeyChainBinding::GetKeyChainData() {
    const auto bytes = ReadFileIfThere(SavePath());
    if (!bytes) return {};
    const auto sealed = Unseal(KEY_CHAIN_KIND, *bytes);
    const size_t bar = sealed && sealed->format == KEY_CHAIN_FORMAT ? sealed->content.find('|') : std::string::npos;
    if (bar == std::string::npos) throw std::runtime_error(SavePath().string() + ": damaged");
    return {sealed->content.substr(0, bar), sealed->content.substr(bar + 1)};
}

void KeyChainBinding::DeleteKeyChainData() { std::filesystem::remove(SavePath()); }

void iFrameAuth::Describe(Description& d) { d.FIELDS(auth_key, user_id, access_token); }

WebApi& WebApi::Instance() { return Game::World().Shared<WebApi>(); }

std::optional<std::string> WebApi::GetIFrameVar(eIFrame variable) const {
    const auto index = static_cast<size_t>(variable);
    return index < IFrameVars.size() ? std::optional(IFrameVars[index]) : std::nullopt;
}

}  // namespace client
