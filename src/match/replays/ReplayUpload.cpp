#include "match/replays/ReplayUpload.h"

#include "app/Game.h"
#include "app/InternalSettings.h"
#include "base/Date.h"
#include "base/Files.h"
#include "base/Hash.h"
#include "base/Text.h"
#include "match/replays/ReplayController.h"
#include "model/GameState.h"
#include "model/competitions/Flows.h"
#include "platform/net/Web.h"

namespace client {

std::string ReplayFileNameForShare(const ReplayInfo& info) {
    std::string day, time = info.Time + "-00";
    std::ranges::replace(time, ':', '-');
    for (const std::string_view part : Split(info.Date, '.')) day = std::string(part) + (day.empty() ? "" : "-") + day;
    if (info.ServerTime != 0) {
        day = FormatDate(UtcDate(info.ServerMoment()), "yy-MM-dd");
        time = FormatDate(UtcDate(info.ServerMoment()), "HH-mm-ss");
    }
    return Format("{0}/{1}_{2}_G{3}_{4}_{5}.replay", day,
                  info.Server.empty() ? Game::InternalSettings().Settings.DefaultBalancerKey : info.Server,
                  info.Platform.empty() ? ReplayInfo::THIS_PLATFORM : info.Platform, info.GeneratorVersion,
                  info.UserId.empty() ? ToText(UserProfileId()) : info.UserId, time);
}

Task ShareReplayToSupport(ReplayInfo info, std::string timeKey, std::string description,
                          std::function<void(bool failed)> onComplete) {
    const auto bytes = ReadFileIfThere(Game::ReplayController().PathById(info.Id));
    if (!bytes) {
        Log(LogLevel::Error, "Replay stream is null");
        co_return onComplete(true);
    }
    const WebForm form = {{"filename", ReplayFileNameForShare(info)},
                          {"content", ToBase64(*bytes)},
                          {"time", ToBase64(timeKey)},
                          {"descr", ToBase64(description.empty() ? "Blank description field" : description)},
                          {"platform", "web"},
                          {"user_id", ToText(UserProfileId())}};
    const auto request =
        Game::World().Shared<Web>().Post(Game::InternalSettings().Paths.ReplaySupport + "post.php", form);
    const auto isDone = [&request] { return request->isDone; };
    co_await Until(isDone);

    if (request->error.empty())
        Log(LogLevel::Info, "Share result: " + request->body);
    else
        Log(LogLevel::Error, request->error + " " + request->body);
    onComplete(!request->error.empty() || !request->body.starts_with("OK"));
}

}  // namespace client
