#include "screens/competitions/championship/ChampionshipRows.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "base/Text.h"
#include "screens/competitions/Dates.h"
#include "tables/Parameters.h"
#include "tables/Rows.h"
#include "ui/SharedFlows.h"
#include "ui/cards/RewardBox.h"
#include "ui/cards/ShirtItem.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/widgets/FlagItem.h"

namespace client {

bool HasLowerDivision(const tables::DivisionsParams& params) {
    const auto& divisions = Game::Parameters().ChampionshipParameters.Divisions;
    return tables::FindRow(divisions, &tables::DivisionsParams::DivisionNum, params.DivisionNum + 1);
}

namespace {
enum class Fate { Rises, Stays, Falls };

Fate FateOf(int place, int clubs, const tables::DivisionsParams& params) {
    if (place <= params.PlayersWinCount) return Fate::Rises;
    return HasLowerDivision(params) && place > clubs - params.PlayersLoseCount ? Fate::Falls : Fate::Stays;
}

class TourMatchRow : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_titleTxt, _titleTxtStyle, _bgStyle, _home, _guest, _scoreTxt); }

    void InitTitle(const ChampionshipDailyGame& tour, bool isCurrent) {
        _bgStyle->GetObject().SetActive(false);
        _titleTxt->GetObject().SetActive(true);
        const int days = DaysFromToday(tour.Date);
        const bool isNear = std::abs(days) <= 1;
        _titleTxt->SetAlias(isNear ? "champ_subtitle_" + std::to_string(days + 1) : "champ_subtitle");
        _titleTxt->Format(tour.TourNumber + 1, isNear ? TimeOfDayText(tour.Date) : DateText(tour.Date));
        _titleTxtStyle->SetCurStyleName(isCurrent ? "Good" : "Muted");
    }
    void InitMatch(const DailyGameMatchResult& match) {
        _titleTxt->GetObject().SetActive(false);
        _bgStyle->GetObject().SetActive(true);
        _bgStyle->SetCurStyleName(match.IsPlayer() ? "Own" : "Usual");
        _scoreTxt->SetText(match.IsMatchPlayed() ? Format("{0} : {1}", match.Team1.Score, match.Team2.Score) : "VS");
        _home->Show(match.Team1.Participant.get());
        _guest->Show(match.Team2.Participant.get());
    }

private:
    Weak<TovikUIText> _titleTxt, _scoreTxt;
    Weak<UIColorStyle> _titleTxtStyle, _bgStyle;
    Weak<ClubLabel> _home, _guest;
};

const Components<ClubLabel, TourMatchRow, ChampionshipTableRow, ChampionshipRewardsRow, ChampionshipMatchesTable>
    registeredMatchesTable;
}  // namespace

void ClubLabel::Describe(Description& d) { d.FIELDS(_flagItem, _shirtItem, _teamNameTxt, _nameColorStyle); }

void ClubLabel::Show(const ChampionshipParticipant* club) {
    GetObject().SetActive(club);
    if (!club) return;
    _flagItem->SetFlagID(club->CountryId());
    _shirtItem->UpdateShirt(club->PlayerTShirt());
    _teamNameTxt->SetText(Literal(club->Name()));
    _nameColorStyle->SetCurStyleName(club->IsPlayer() ? "Good" : "Usual");
}

void ChampionshipTableRow::Describe(Description& d) {
    d.FIELDS(_bgStyle, _placeStyle, _placeTxt, _club, _topTxt, _matchesTxt, _winTxt, _drawTxt, _loseTxt, _goalsTxt,
             _pointsTxt, &ChampionshipTableRow::OnClickRow);
}

void ChampionshipTableRow::Init(const ChampionshipParticipant& participant, const ChampionshipDivision& division) {
    _profileID = participant.ProfileId();
    _bgStyle->SetCurStyleName(participant.IsPlayer() ? "Own" : "Usual");
    const int clubs = static_cast<int>(division.Participants().size());
    _placeStyle->UpdateStyle(static_cast<int>(FateOf(participant.Place(), clubs, *division.Params())));
    _club->Show(&participant);
    const auto show = [](const Weak<TovikUIText>& label, int number) { label->SetText(std::to_string(number)); };
    show(_placeTxt, participant.Place());
    show(_topTxt, participant.Best11());
    show(_matchesTxt, participant.TotalMatch);
    show(_winTxt, participant.VictoryMatch);
    show(_drawTxt, participant.DrawMatch);
    show(_loseTxt, participant.LoseMatch);
    show(_pointsTxt, participant.Score());
    _goalsTxt->SetText(Format("{0} : {1}", participant.GoalScored, participant.GoalMissed));
}

void ChampionshipTableRow::OnClickRow() { ShowManagerProfile(_profileID, false); }

void ChampionshipRewardsRow::Describe(Description& d) {
    d.FIELDS(_placeTxt, _fateTxt, _placeStyle, _placeTxtStyle, _winnerIcon, _rewardBox);
}

void ChampionshipRewardsRow::Init(int place, const std::vector<tables::ResourcesParameter>& rewards,
                                  const ChampionshipDivision& division) {
    constexpr int MEDALS = 3;
    const tables::DivisionsParams& params = *division.Params();
    const bool showWinner = place <= std::min(MEDALS, params.PlayersWinCount);
    _placeTxt->SetText(std::to_string(place));
    _placeStyle->UpdateStyle(showWinner ? place - 1 : MEDALS);
    _placeTxtStyle->UpdateStyle(showWinner ? 0 : 1);
    _winnerIcon->SetActive(showWinner);
    const Fate fate = FateOf(place, params.Members, params);
    _fateTxt->SetAlias(fate == Fate::Stays       ? "champ_fate_stays"
                       : fate == Fate::Falls     ? "champ_fate_falls"
                       : params.DivisionNum == 1 ? "champ_fate_qualifies"
                                                 : "champ_fate_rises");
    _rewardBox->Init(rewards, RewardBox::Packs::Shown);
}

void ChampionshipMatchesTable::UpdateData(const ChampionshipDivision& division) {
    _tours = division.DailyGames();
    _currentTour = division.DailyGameIndex();
    _lines.clear();
    for (int tour = 0; tour < std::ssize(_tours); ++tour)
        for (int match = -1; match < std::ssize(_tours[static_cast<size_t>(tour)].Games); ++match)
            _lines.push_back({tour, match});
    if (!std::exchange(_inited, true)) _scroll->Init(*this, false);
    _scroll->UpdateData();
}

void ChampionshipMatchesTable::ScrollToCurrentTour() {
    const auto title = std::ranges::find(_lines, std::max(_currentTour, 0), &Line::tour);
    if (title != _lines.end()) _scroll->ScrollTo(static_cast<int>(title - _lines.begin()));
}

Component& ChampionshipMatchesTable::GetItem() {
    return *Weak(Game::AssetsManager().AddObject(PrefabNames::TourMatchRow, _scroll->Content()))->Get<TourMatchRow>();
}

void ChampionshipMatchesTable::UpdateItem(int index, Component& view) {
    const auto [tour, match] = _lines.at(static_cast<size_t>(index));
    const ChampionshipDailyGame& day = _tours[static_cast<size_t>(tour)];
    auto& row = static_cast<TourMatchRow&>(view);
    match < 0 ? row.InitTitle(day, day.TourNumber == _currentTour)
              : row.InitMatch(day.Games[static_cast<size_t>(match)]);
}

}  // namespace client
