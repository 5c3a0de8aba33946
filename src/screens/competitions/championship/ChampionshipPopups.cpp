#include "app/EventManager.h"
#include "app/Game.h"
#include "model/GameState.h"
#include "model/competitions/DivisionManagers.h"
#include "platform/ui/Toggle.h"
#include "screens/competitions/Dates.h"
#include "tables/Championship.h"
#include "ui/rewards/BaseRewardsWindow.h"

#include <vamra.pb.h>

namespace client {
namespace {

// Asks at which time of the day the season's matches are to be played, and leads on to the lineup.
class ChampionshipRegisterPopup : public PopupDialogWindow {
public:
    void Describe(Description& d) override {
        PopupDialogWindow::Describe(d);
        d.FIELDS(_slots, _slot);
    }

    void Open() override {
        PopupDialogWindow::Open();
        RightButton().SetButtonEnabled(false);
        _chosenId.reset();
        while (!_slots->Children().empty()) _slots->Children().back()->Destroy();
        const ChampionshipDivision& division = Game::State().ChampionshipManager().Division();
        auto times = division.Params() ? division.Params()->TimeChoice : std::vector<tables::TimeChoiceParam>();
        std::ranges::stable_sort(times, {}, &tables::TimeChoiceParam::FromLocal);
        for (const tables::TimeChoiceParam& time : times) AddSlot(time, division.Time());
        EventManager::AddEventListener(InGameEvent::ChampionshipTimeEnd, this, &ChampionshipRegisterPopup::OnTimeEnd);
    }
    void Close(bool removeFromStack) override {
        EventManager::RemoveEventListeners(this);
        PopupDialogWindow::Close(removeFromStack);
    }
    void RightButtonClick() override {
        if (!_chosenId) return;
        ChampionshipManager& manager = Game::State().ChampionshipManager();
        manager.SetChampionshipTimeId(*_chosenId);
        PopupDialogWindow::RightButtonClick();
        manager.OpenPreSeasonBuilder();
    }

private:
    void AddSlot(const tables::TimeChoiceParam& time, Moment seasonStart) {
        Object& slot = _slot->CloneInto(*_slots);
        slot.SetActive(true);
        slot.Find("label")->Get<TovikUIText>()->Format(time.FromLocal(), time.BeforeLocal());
        slot.Find("detail")->Get<TovikUIText>()->Format(WhenText(seasonStart + 1000 * time.From.value.count()));
        Toggle& toggle = *slot.Get<Toggle>();
        toggle.SetGroup(_slots->Get<ToggleGroup>());
        toggle.OnValueChanged.Do(this, [this, id = time.id](bool selected) {
            if (!selected) return;
            _chosenId = id;
            RightButton().SetButtonEnabled(true);
        });
    }
    void OnTimeEnd() { Close(true); }

    Weak<Object> _slots, _slot;  // The second is switched off, to be cloned.
    std::optional<int> _chosenId;
};

// What a season has paid. Arguments: the MatchType, the division's number as a text, the vamra::ResourceUpdateList.
class ChampionshipRewardsWindow : public BaseRewardsWindow {
public:
    void Describe(Description& d) override {
        BaseRewardsWindow::Describe(d);
        d.FIELDS(_title, _divisionName);
    }
    void Open(const WindowArgs& args) override {
        BaseRewardsWindow::Open(args);
        const bool isChampionsLeague = args.Get<MatchType>(0) == MatchType::PvEChampionsLeague;
        _title->SetAlias(isChampionsLeague ? "champ_league_end_screen_title" : "champ_end_screen_title");
        _divisionName->SetAlias(isChampionsLeague ? "cl_number" : "champ_division");
        _divisionName->Format(args.Get<std::string>(1));
        if (const auto* updates = args.Find<vamra::ResourceUpdateList>(2)) InitializeTween(*updates);
    }

private:
    Weak<TovikUIText> _title, _divisionName;
};

const Components<ChampionshipRegisterPopup, ChampionshipRewardsWindow> registeredRewardsWindow;

}  // namespace
}  // namespace client
