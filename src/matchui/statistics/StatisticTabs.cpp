#include "matchui/statistics/StatisticTabs.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "engine/core/TimeRecord.h"
#include "matchui/MatchSides.h"
#include "matchui/TeamBadge.h"
#include "platform/ui/Slider.h"
#include "protocol/Lineup.h"
#include "ui/cards/PlayerCell.h"
#include "ui/cards/StrategyLabels.h"
#include "ui/text/TovikUIText.h"
#include "viewer/frames/Frame2d.h"
#include "viewer/playback/FootballerPuppet.h"

namespace client {

int Percent(int part, int whole) {
    return whole > 0 ? static_cast<int>(std::nearbyint(static_cast<float>(part) * 100 / static_cast<float>(whole))) : 0;
}

namespace {

class StatisticHatInfo : public StatisticPart {
public:
    void Describe(Description& d) override { d.FIELDS(_leftSide, _rightSide, _score, _penalty); }

    void Setup() override {
        _leftSide->Show(TeamOf(UserSide()));
        _rightSide->Show(TeamOf(OpponentSide()));
    }

    void UpdateUI(int, const Frame2d& frame) override {
        const ShownScore score = ScoreOf(*frame.FrameSource);
        _score->SetText(Format("{0} - {1}", score.goals.user, score.goals.opponent));
        _penalty->GetObject().SetActive(score.shootOut.has_value());
        if (score.shootOut) _penalty->Format(score.shootOut->user, score.shootOut->opponent);
    }

private:
    Weak<TeamBadge> _leftSide, _rightSide;
    Weak<TovikUIText> _score, _penalty;
};

// One figure of both sides, each with a bar for its share.
class StatRow : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_left, _right, _leftBar, _rightBar); }

    void Show(SidePair values, const char* format = "{0}", SidePair others = {}) {
        _left->SetText(Format(format, values.user, others.user));
        _right->SetText(Format(format, values.opponent, others.opponent));
        const auto both = static_cast<float>(std::max(values.user + values.opponent, 1));
        _leftBar->SetValue(static_cast<float>(values.user) / both);
        _rightBar->SetValue(static_cast<float>(values.opponent) / both);
    }

private:
    Weak<TovikUIText> _left, _right;
    Weak<Slider> _leftBar, _rightBar;
};

class StatsTab : public StatisticPart {
public:
    void Describe(Description& d) override {
        d.FIELDS(_goals, _shots, _passAccuracy, _yellowCards, _redCards, _ballPossession, _fouls);
    }

    void Setup() override {
        const engine::TimeRecord& time = *CurrentMatch().CurrentTimeRecord();
        const engine::Statistics& stats = time.Stats;
        const SidePair passes = FromUserSide(stats.AllPasses), accurate = FromUserSide(stats.AccuratePasses);
        const SidePair held = FromUserSide(stats.BallPossession);
        _goals->Show(ScoreOf(*time.GetLastFrame()).goals);
        _shots->Show(FromUserSide(stats.Shots), "{0} / {1}", FromUserSide(stats.ShotsOnGoal));
        _passAccuracy->Show({Percent(accurate.user, passes.user), Percent(accurate.opponent, passes.opponent)},
                            "{0} %");
        _ballPossession->Show(
            {Percent(held.user, held.user + held.opponent), Percent(held.opponent, held.user + held.opponent)},
            "{0} %");
        _yellowCards->Show(FromUserSide(stats.YellowCards));
        _redCards->Show(FromUserSide(stats.RedCards));
        _fouls->Show(FromUserSide(stats.Fouls));
    }

private:
    Weak<StatRow> _goals, _shots, _passAccuracy, _yellowCards, _redCards, _ballPossession, _fouls;
};

// Both elevens on one pitch, facing each other.
class LineupsTab : public StatisticPart {
public:
    void Describe(Description& d) override { d.FIELDS(_playerGrid, _opponentGrid); }
    void Setup() override { _isDue = true; }

    // The faces are painted only for somebody who looks at them.
    void Update() override {
        if (!std::exchange(_isDue, false)) return;
        Fill(*_playerGrid, UserSide());
        Fill(*_opponentGrid, OpponentSide());
    }

private:
    // In a half whose goal is on the left.
    static vec2 PlaceOf(int position) {
        constexpr float LEFT = .9f, RIGHT = .1f, MIDDLE = .5f;
        constexpr vec2 PLACES[] = {{0, MIDDLE}, {1, LEFT}, {1, MIDDLE}, {1, RIGHT}, {2, LEFT}, {2, MIDDLE},
                                   {2, RIGHT},  {3, LEFT}, {3, MIDDLE}, {3, RIGHT}, {4, LEFT}, {4, MIDDLE},
                                   {4, RIGHT},  {5, LEFT}, {5, MIDDLE}, {5, RIGHT}};
        const vec2 place = PLACES[std::countr_zero(static_cast<unsigned>(position)) % std::size(PLACES)];
        const int count = position >> 20 & 0xF;
        const float step = count == 2 ? .26f : .2f;
        const float aside =
            count > 1 ? (static_cast<float>(count + 1) / 2 - static_cast<float>(protocol::PlaceOn(position))) * step
                      : 0;
        return {(place.x + .5f) / 6, place.y + aside};
    }

    static void Fill(Object& grid, engine::TeamType side) {
        constexpr float CARD_SCALE = .88f;
        while (!grid.Children().empty()) grid.Children().back()->Destroy();
        const BaseTeam& team = TeamOf(side);
        if (!team.HalfTimeFormation) return;
        for (const auto& entry : team.HalfTimeFormation->PlayersOnField()) {
            const PlayerPtr player = team.GetPlayer(entry.key());
            if (!player) continue;
            auto* card = Game::AssetsManager().AddObject<PlayerCellShort>(PrefabNames::StatisticShortPlayerCell, grid);
            if (!card) continue;
            const vec2 place = side == UserSide() ? PlaceOf(entry.value()) : vec2(1) - PlaceOf(entry.value());
            card->Transform().SetAnchors(place, place);
            card->Transform().SetLocalScale(vec3(CARD_SCALE));
            card->Setup(*player, FootballerPuppet::GetTShirt(player.get()), team.TeamList());
        }
    }

    Weak<Object> _playerGrid, _opponentGrid;
    bool _isDue = false;
};

class PreviewTab : public StatisticPart {
public:
    void Describe(Description& d) override { d.FIELDS(_player, _opponent, _best11); }

    void Setup() override { _best11->Show({Show(*_player, UserSide()), Show(*_opponent, OpponentSide())}); }

private:
    // Gives the strength of those on the field.
    static int Show(StrategyLabels& labels, engine::TeamType side) {
        const Formation* lineup = TeamOf(side).HalfTimeFormation.get();
        lineup ? labels.Show(lineup->FormationCode(), lineup->Strategy()) : labels.ShowUnknown();
        return lineup ? TeamOf(side).GetTop(*lineup) : 0;
    }

    Weak<StrategyLabels> _player, _opponent;
    Weak<StatRow> _best11;
};

const Components<StatisticHatInfo, StatRow, StatsTab, LineupsTab, PreviewTab> registeredPreviewTab;

}  // namespace
}  // namespace client
