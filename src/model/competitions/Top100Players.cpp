#include "model/competitions/Top100Players.h"

#include "app/Game.h"
#include "base/Random.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/competitions/Flows.h"
#include "model/squad/PlayerTeam.h"
#include "tables/Parameters.h"

#include <vamra.pb.h>
#include <algorithm>
#include <cmath>
#include <tuple>

namespace client {

namespace {
constexpr int BOARD_SIZE = 100;
constexpr int TIME_RANDOM_PART_MIN = 5, TIME_RANDOM_PART_MAX = 10;

const tables::Top100Params& Params() { return Game::Parameters().GlobalParams.Top100; }
}  // namespace

Top100PlayerItem::Top100PlayerItem(const vamra::LeaderboardPlayerRow& row, Top100PlayerRatingType type)
    : Id(row.player_id()), Name(row.display_name()), UnionName(row.alliance_name()), Level(row.manager_level()),
      CountryId(row.country()), Elo(row.elo()), Best11(row.best11()), Tournament11(row.tournament11()), _type(type) {
    UpdateRatingChange(row.prev_place(), row.place());
}

Top100PlayerItem Top100PlayerItem::CreatePlayerItem(Top100PlayerRatingType type) {
    Top100PlayerItem item({}, type);
    item.UpdatePlayerItem();
    return item;
}

void Top100PlayerItem::UpdatePlayerItem() {
    Id = UserProfileId();
    CountryId = Game::ClubInfo().country_id();
    Name = Game::DetailedProfile()->display_name();
    Level = Game::ClubInfo().manager_level();
    Best11 = Game::State().Team().Skill();
    Elo = static_cast<int>(Game::State().GetResourceCount(vamra::ELO));
}

void Top100PlayerItem::UpdateRatingChange(int prevPlace, int newPlace) {
    PrevPlace = prevPlace;
    if (prevPlace == newPlace)
        RatingChange = Top100RatingChange::None;
    else
        RatingChange = prevPlace > newPlace ? Top100RatingChange::Up : Top100RatingChange::Down;
}

Top100Players::Top100Players(Top100PlayerRatingType type) : _type(type) { SetTimeToNow(); }

void Top100Players::Update(const vamra::PlayerLeaderboard& board, int placesGained) {
    const bool byElo = _type == Top100PlayerRatingType::Elo;
    const bool first = _items.empty() || _prevPlayerPlace == UNKNOWN_PLACE;
    _totalItems = board.all_members_count();
    TakeTime(board.timestamp());
    _items.clear();
    for (const auto& row : byElo ? board.rows_by_elo() : board.rows_by_top()) _items.emplace_back(row, _type);

    const auto self = FindSelf();
    const bool listed = self != _items.end();
    if (listed)
        self->UpdatePlayerItem();
    else
        ClientInterpolation();
    Sort();

    const int place = GetSelfPlace();
    if (first && byElo)
        _prevPlayerPlace = place == UNKNOWN_PLACE ? place : place + placesGained;
    else
        _prevPlayerPlace = listed ? GetSelfInList()->PrevPlace : place;
    CheckRatingUpdate();
}

void Top100Players::TakeTime(int64_t timestamp) {
    if (timestamp > _timeToUpdate) {
        _timeToUpdate = timestamp;
        _randomTimePart = RandomInteger(TIME_RANDOM_PART_MIN, TIME_RANDOM_PART_MAX);
    }
    // The server has nothing newer: asking again at once would bring the same list each second.
    if (TimeToUpdate() <= 0) _timeToUpdate = GetTovikTimeMs();
}

bool Top100Players::ClientInterpolation() {
    if (const auto self = FindSelf(); self != _items.end()) {
        const int prevPlace = self->PrevPlace;
        _items.erase(self);
        AddSelf(prevPlace);
    } else if (!_items.empty() && PlayerCurrentScore() > LastItemScore()) {
        AddSelf(UNKNOWN_PLACE);
        _items.pop_back();
    } else if (std::ssize(_items) < BOARD_SIZE) {
        AddSelf(0);
        return true;
    }
    CheckRatingUpdate();
    return GetSelfInList();
}

void Top100Players::AddSelf(int prevPlace) {
    _items.emplace_back(Top100PlayerItem::CreatePlayerItem(_type)).PrevPlace = prevPlace;
    Sort();
}

void Top100Players::Sort() {
    std::ranges::stable_sort(_items, std::greater(), [this](const Top100PlayerItem& item) {
        return _type == Top100PlayerRatingType::Elo ? std::tuple(item.Elo, item.Best11, item.Tournament11, item.Id)
                                                    : std::tuple(item.Best11, item.Elo, 0, item.Id);
    });
}

void Top100Players::CheckRatingUpdate() {
    int place = 0;
    for (Top100PlayerItem& item : _items) item.UpdateRatingChange(item.PrevPlace, ++place);
}

std::vector<Top100PlayerItem>::iterator Top100Players::FindSelf() {
    return std::ranges::find(_items, UserProfileId(), &Top100PlayerItem::Id);
}

const Top100PlayerItem* Top100Players::GetSelfInList() const {
    const auto self = std::ranges::find(_items, UserProfileId(), &Top100PlayerItem::Id);
    return self == _items.end() ? nullptr : &*self;
}

int Top100Players::GetSelfPlace() const {
    const Top100PlayerItem* self = GetSelfInList();
    return self ? static_cast<int>(self - _items.data()) + 1 : GetInterpolatePlace();
}

int Top100Players::GetInterpolatePlace() const {
    const int64_t own = PlayerCurrentScore(), last = LastItemScore();
    if (own <= 0 || last < 1) return UNKNOWN_PLACE;
    const float ratio = static_cast<float>(own) / static_cast<float>(last), coef = Params().LocalCoef;
    const double behind = std::floor((coef / ratio - coef) * static_cast<float>(_totalItems - BOARD_SIZE));
    return static_cast<int>(std::clamp(behind + BOARD_SIZE + 1, 1.0, double{UNKNOWN_PLACE}));
}

int64_t Top100Players::PlayerCurrentScore() const { return Top100PlayerItem::CreatePlayerItem(_type).Score(); }

int64_t Top100Players::TimeToUpdate() const {
    return GetTimeToServerEndTime(_timeToUpdate) + Params().UpdateTime + _randomTimePart;
}

void Top100Players::SetTimeToNow() {
    _timeToUpdate = GetTovikTimeMs() - (Params().UpdateTime + TIME_RANDOM_PART_MAX) * 1000;
}

}  // namespace client
