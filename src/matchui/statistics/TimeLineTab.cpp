#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/text/LocaleString.h"
#include "base/Utf8.h"
#include "engine/core/TimeRecord.h"
#include "matchui/MatchSides.h"
#include "matchui/statistics/StatisticTabs.h"
#include "matchui/timeline/TimelineController.h"
#include "platform/ui/Image.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"

namespace client {
namespace {

class RowEventFootballerData : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_position, _combinationPosition, _style, _text); }

    void Init(const engine::FootballerPtr& footballer) {  // None: it hides.
        const auto* player = dynamic_cast<const Player*>(footballer.get());
        GetObject().SetActive(player != nullptr);
        if (!player) return;
        _position->SetPosition(player->Position());
        _combinationPosition->SetPosition(player->CombinationPosition());
        _style->UpdateStyle(player->RarityId());
        _text->SetText(Literal(UpperCase(player->LastName())));
    }

private:
    Weak<PositionItem> _position, _combinationPosition;
    Weak<UIColorStyle> _style;
    Weak<TovikUIText> _text;
};

// One half of a row.
class EventRowTeamData : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_icon, _currentFootballer, _inFootballer, _outFootballer, _bgStyle, _goalCount);
    }

    void UpdateInfo(const engine::GameEvent& event, engine::TeamType side) {
        GetObject().SetActive(event.As<engine::TeamEventParams>()->InitiatorTeam == side);
        if (!GetObject().IsActive()) return;
        const auto* own = event.As<engine::FootballerEventParams>();
        const auto* change = event.As<engine::SubstitutionEventParams>();
        const auto* goal =
            event.EventType == engine::GameEventType::GOAL ? event.As<engine::GoalEventParams>() : nullptr;
        _bgStyle->UpdateStyle(goal != nullptr);
        _icon->SetSprite(EventIcon(event));
        _currentFootballer->Init(own && !change ? own->Footballer : nullptr);
        _inFootballer->Init(change ? change->Substitute : nullptr);
        _outFootballer->Init(change ? change->Footballer : nullptr);
        _goalCount->GetObject().SetActive(goal != nullptr);
        if (goal) _goalCount->SetText(Format("{0}-{1}", goal->Scores.Of(UserSide()), goal->Scores.Of(OpponentSide())));
    }

private:
    Weak<Image> _icon;
    Weak<RowEventFootballerData> _currentFootballer, _inFootballer, _outFootballer;
    Weak<UIColorStyle> _bgStyle;
    Weak<TovikUIText> _goalCount;
};

class RowEvent : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_time, _style, _homeData, _opponentData, &RowEvent::OnRowEventClick);
    }

    void SetupRow(std::shared_ptr<const engine::GameEvent> event, int normalStyle) {
        _event = std::move(event);
        _rowNormalStyle = normalStyle;
        SelectState(false);
        _time->SetText(MinuteOf(*_event));
        _homeData->UpdateInfo(*_event, UserSide());
        _opponentData->UpdateInfo(*_event, OpponentSide());
    }

    const engine::GameEvent& GameEvent() const { return *_event; }
    void UpdateVisibility(int frameIndex) { GetObject().SetActive(_event->FrameNumber <= frameIndex); }
    void SelectState(bool selected) { _style->UpdateStyle(selected ? SELECT_STYLE : _rowNormalStyle); }

    Event<RowEvent&> OnRowClick;

private:
    static constexpr int SELECT_STYLE = 2;
    void OnRowEventClick() { OnRowClick.Raise(*this); }

    Weak<TovikUIText> _time;
    Weak<UIColorStyle> _style;
    Weak<EventRowTeamData> _homeData, _opponentData;  // The first is the user's, also as guest.
    std::shared_ptr<const engine::GameEvent> _event;
    int _rowNormalStyle = 0;
};

// The line of the match over the list of what has happened up to the frame that is shown.
class TimeLineTab : public StatisticPart {
public:
    void Describe(Description& d) override { d.FIELDS(_timeline, _noEventLbl, _eventContainer); }

    void Setup() override {
        const Match& match = CurrentMatch();
        _timeline->SetupShirt(match.PlayerTeam().GetTshirt(), match.OpponentTeam()->GetTshirt());
        for (size_t index = 0; const auto& time : match.TimeRecords()) {
            _timeline->SetupTimeline(match.CurrentCountFrameInMatch(), *time);
            if (index++ < _timesListed) continue;
            _timesListed = index;
            if (time->TimeNumber() != engine::TimeNumber::PENALTY_SHOOTOUT) AddRows(*time);
        }
    }

    void UpdateUI(int frameIndex, const Frame2d&) override {
        _timeline->UpdateTimeline(frameIndex);
        for (const auto& row : _eventRows) row->UpdateVisibility(frameIndex);
        _noEventLbl->SetActive(_eventRows.empty() || !_eventRows.front()->GetObject().IsActive());
    }

private:
    void AddRows(const engine::TimeRecord& time) {
        for (const engine::GameEventPtr& any : time.GameEvents) {
            auto event = std::dynamic_pointer_cast<const engine::GameEvent>(any);
            if (!event || !EventIcon(*event)) continue;
            auto* row = Game::AssetsManager().AddObject<RowEvent>(PrefabNames::StatisticEventRow, *_eventContainer);
            if (!row) return;
            row->SetupRow(std::move(event), static_cast<int>(_eventRows.size() % 2));
            row->OnRowClick.Add(this, &TimeLineTab::Select);
            _eventRows.emplace_back(row);
        }
    }

    void Select(RowEvent& chosen) {
        for (const auto& row : _eventRows) row->SelectState(row.Get() == &chosen);
        _timeline->HighlightEvent(chosen.GameEvent());
    }

    Weak<TimelineController> _timeline;
    Weak<Object> _noEventLbl, _eventContainer;
    std::vector<Weak<RowEvent>> _eventRows;
    size_t _timesListed = 0;
};

const Components<RowEventFootballerData, EventRowTeamData, RowEvent, TimeLineTab> registeredTimeLineTab;

}  // namespace
}  // namespace client
