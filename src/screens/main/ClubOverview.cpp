#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "match/Formation.h"
#include "match/PlayerTeam.h"
#include "model/EventManager.h"
#include "model/Formats.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Application.h"
#include "platform/ui/Slider.h"
#include "protocol/Lineup.h"
#include "tables/Parameters.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/FlagItem.h"
#include "ui/windows/WindowsManager.h"

#include <bit>

// The main scene: the club at a glance, and the ways to the game's windows.
namespace client {

namespace {

// From the own goal line, 0, to the other, 1; and from the team's left, 1, to its right, 0.
vec2 PlaceOnPitch(vamra::Position position) {
    const int bit = std::countr_zero(static_cast<unsigned>(protocol::Primary(position)));
    if (bit == 0 || bit > 15) return {.075f, .5f};
    constexpr float ROWS[] = {.25f, .39f, .53f, .68f, .83f};  // After the goalkeeper: five rows of left, centre, right.
    const int side = (bit - 1) % 3, count = position >> 20 & 15;
    const float shift =
        count > 1 ? static_cast<float>(protocol::PlaceOn(position)) - static_cast<float>(count + 1) / 2 : 0;
    return {ROWS[(bit - 1) / 3], side == 1 ? .5f - shift * (count > 2 ? .19f : .24f) : side == 0 ? .87f : .13f};
}

TovikUIText& LabelOf(Object& object, std::string_view path) {
    return *Weak(Weak(object.Find(path))->Get<TovikUIText>());
}

class ClubOverview : public Component {
public:
    void Describe(Description& d) override {
        d("_clubName", _clubName)("_league", _league)("_flag", _flag)("_level", _level)("_experience", _experience);
        d("_strength", _strength)("_rating", _rating)("_formation", _formation)("_pitch", _pitch)("_counters",
                                                                                                  _counters);
        d("OpenWindow", &ClubOverview::OpenWindow)("Leave", &ClubOverview::Leave);
    }

    void Start() override {
        using enum InGameEvent;
        EventManager::AddEventListener({MoneyCountChange, XpCountChange, BoostCountChange, UnionPointsCountChange,
                                        MedKitChange, ManagerXpCountChange, EloChange, TopProChange, MainScreenShown},
                                       this, &ClubOverview::Show);
        Game::ServerEventSystem().Add({ServerCmd::GenerateTeam, ServerCmd::PurchaseNickname}, this,
                                      &ClubOverview::Show);
        Show();
    }

private:
    void Show() {
        const PlayerTeam& team = Game::State().Team();
        const bool isFounded = team.PlayersCount() > 0;  // Until then name and country are the server's inventions.
        _clubName->SetText(isFounded ? Literal(team.Name) : std::string());
        _flag->SetFlagID(isFounded ? team.CountryID : -1);
        _league->SetAlias("league_" + ToText(CurrentLeague()));
        _strength->SetText(ToText(team.Skill()));
        _rating->SetText(ToText(Game::State().GetResourceCount(vamra::ELO)));
        for (const auto& counter : _counters->Children())
            if (vamra::ResourceType type{}; FromText(counter->name, type))
                LabelOf(*counter, "amount").SetText(ToStringNumber(Game::State().GetResourceCount(type)));
        ShowManager();
        ShowLineup(team);
    }

    void ShowManager() {
        const int level = Game::ClubInfo().manager_level();
        const auto* row = Game::Parameters().ManagerProgress.GetManagerLevelParm(level);
        const auto experience = static_cast<float>(Game::State().GetResourceCount(vamra::MANAGER_XP));
        _level->Format(level);
        _experience->SetValue(row && row->Experience > 0 ? experience / static_cast<float>(row->Experience) : 1);
    }

    void ShowLineup(const PlayerTeam& team) {
        while (!_pitch->Children().empty()) _pitch->Children().back()->Destroy();
        const FormationPtr& lineup = team.TeamBuilderFormation();
        if (!lineup) return;
        _formation->SetText(lineup->FormationCode());
        for (const auto& place : lineup->PlayersOnField()) {
            const PlayerPtr player = team.GetPlayer(place.key());
            if (!player) continue;
            Object& marker = ContentTemplates().Make(player->IsGoalkeeper() ? "KeeperMarker" : "LineupMarker", *_pitch);
            marker.transform.SetAnchors(PlaceOnPitch(place.value()), PlaceOnPitch(place.value()));
            LabelOf(marker, "shirt/number").SetText(ToText(player->Number()));
            LabelOf(marker, "name").SetText(Literal(player->LastName()));
        }
    }

    void OpenWindow(PrefabNames name) { Game::WindowsManager().OpenWindow(name); }
    void Leave() {
        WindowsManager::OpenPopup<PopupDialogWindow>("game_exit", [] { Game::World().Shared<Application>().Quit(); });
    }

    Weak<TovikUIText> _clubName, _league, _level, _strength, _rating, _formation;
    Weak<FlagItem> _flag;
    Weak<Slider> _experience;
    Weak<Object> _pitch;
    Weak<Object> _counters;  // Each has the name of its resource.
};

const Registered<ClubOverview> registeredClubOverview("ClubOverview");

}  // namespace

}  // namespace client
