#pragma once

#include "protocol/Fwd.h"

#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <vector>

namespace client {

enum class Top100PlayerRatingType { Elo, Best11 };
enum class Top100RatingLocation { Global, Local };
enum class Top100RatingChange { None, Up, Down };

inline constexpr int UNKNOWN_PLACE = std::numeric_limits<int>::max();

// A row of a leaderboard.
struct Top100PlayerItem {
    Top100PlayerItem(const vamra::LeaderboardPlayerRow& row, Top100PlayerRatingType type);
    static Top100PlayerItem CreatePlayerItem(Top100PlayerRatingType type);  // The user's, as he is now.

    void UpdatePlayerItem();  // Makes it show the user as he is now.
    void UpdateRatingChange(int prevPlace, int newPlace);
    int64_t Score() const { return _type == Top100PlayerRatingType::Elo ? Elo : Best11; }

    int64_t Id;
    std::string Name, UnionName;
    int Level, CountryId, Elo, Best11, Tournament11;
    int PrevPlace = 0;  // UNKNOWN_PLACE for one who has just entered.
    Top100RatingChange RatingChange = Top100RatingChange::None;

private:
    Top100PlayerRatingType _type;
};

// The first hundred of one ranking. Between two lists of the server the user's own row follows what he does.
class Top100Players {
public:
    explicit Top100Players(Top100PlayerRatingType type);

    // `placesGained`: what his last league match is taken to have changed, for the arrow of the first list.
    void Update(const vamra::PlayerLeaderboard& board, int placesGained = 0);
    bool ClientInterpolation();  // Puts the user where he belongs now; false when that is not on the board.

    const std::vector<Top100PlayerItem>& Items() const { return _items; }  // The first is place 1.
    const Top100PlayerItem* GetSelfInList() const;
    int GetSelfPlace() const;  // An estimate when he is not on the board.
    int PrevPlayerPlace() const { return _prevPlayerPlace; }
    int64_t PlayerCurrentScore() const;
    int64_t LastItemScore() const { return _items.empty() ? -1 : _items.back().Score(); }

    int64_t TimeToUpdate() const;  // Seconds until a new list is due.
    void SetTimeToNow();

private:
    std::vector<Top100PlayerItem>::iterator FindSelf();
    void AddSelf(int prevPlace);
    void TakeTime(int64_t timestamp);
    void Sort();
    void CheckRatingUpdate();
    int GetInterpolatePlace() const;

    Top100PlayerRatingType _type;
    std::vector<Top100PlayerItem> _items;
    int64_t _totalItems = 0;
    int64_t _timeToUpdate = 0;  // When the list was made.
    int _randomTimePart = 0;    // So that not all clients ask in the same second.
    int _prevPlayerPlace = UNKNOWN_PLACE;
};

}  // namespace client
