#include "viewer/stadium/ViewerWatchersSpawner.h"

#include "app/Game.h"
#include "app/assets/Styles.h"
#include "base/Random.h"
#include "match/Match.h"
#include "match/OpponentTeam.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "platform/space/Space.h"
#include "viewer/playback/ViewerController.h"
#include "viewer/stadium/ViewerWatchersHolder.h"
#include "viewer/stadium/scenery/Bowl.h"

namespace client {

namespace {

class NearStandCards : public Billboards {
public:
    void Submit(DrawQueue& queue, const mat4& toWorld) override {
        if (bowl::SeesNearStand(queue.GetView().eye)) Billboards::Submit(queue, toWorld);
    }
};
const Components<ViewerWatchersSpawner, NearStandCards> registeredNearStandCards;

constexpr float CLOCK_ROUND = 600;

using ClubColors = std::array<Color, 2>;

Color AnyShirt(const ClubColors& club) {
    static constexpr Color COATS[] = {{.14f, .15f, .19f}, {.2f, .22f, .28f},  {.36f, .4f, .46f},
                                      {.16f, .2f, .32f},  {.46f, .41f, .33f}, {.7f, .7f, .7f}};
    const double chance = RandomUnit();
    const auto vividness = [](const Color& c) { return std::max({c.r, c.g, c.b}) - std::min({c.r, c.g, c.b}); };
    const double firstShare =
        vividness(club[0]) < .15f && vividness(club[1]) > .3f ? .2 : .48;  // Or all would be grey.
    const Color& shirt = chance < firstShare ? club[0]
                         : chance < .62      ? club[1]
                                             : COATS[RandomInteger(0, std::ssize(COATS))];
    // The stands stay darker than the pitch, whatever the club wears.
    const float dimmed = std::min(1.f, .66f / (.3f * shirt.r + .59f * shirt.g + .11f * shirt.b + .01f));
    return shirt * Color{dimmed, dimmed, dimmed};
}

// The home side's, and the guests'.
std::pair<vamra::Tshirt, vamra::Tshirt> KitsOfTheClubs() {
    vamra::Tshirt own, other;
    own.set_primary_color(1);
    other.set_primary_color(4);
    if (!Game::Inited() || !Game::Match().OpponentTeam()) return {own, other};
    const Match& match = Game::Match();
    own = match.PlayerTeam().GetTshirt();
    other = match.OpponentTeam()->GetTshirt();
    return match.OpponentTeam()->IsGuest() ? std::pair(own, other) : std::pair(other, own);
}

ClubColors ColorsOf(const vamra::Tshirt& kit) {
    const ColorStyle& shirts = *Styles::All().Colors("Shirt");
    return {shirts.GetColorByIndex(kit.primary_color()), shirts.GetColorByIndex(kit.secondary_color())};
}

// Makes the cards, as the shader stadium/Crowd reads them.
class Seating {
public:
    Seating(const ClubColors& home, const ClubColors& guests) : _clubs{home, guests} {
        AddSpectators();
        AddStewards();
        AddSubstitutes();
    }

    std::vector<Billboards::Card> cards, nearCards;

private:
    void AddSpectators() {
        constexpr double STRAYS = .05;  // They sit among the other club's people.
        for (const ViewerWatcherObject& watcher : _holder.Watchers) {
            const bool isGuest = (RandomUnit() < STRAYS) != bowl::IsGuestEnd(watcher.Position);
            const auto& type = RandomByWeight(_holder.Settings, &ViewerWatcherTypeSettings::SpawnWeight);
            Add(watcher, type, AnyShirt(_clubs[isGuest]), isGuest);
        }
    }

    void AddStewards() {
        constexpr Color VEST{.95f, .5f, .08f};
        for (const bowl::Sector& sector : bowl::Sectors())
            if (sector.outwards[0] == sector.outwards[1])
                Add({sector.At(.3f, {-1.6f, .02f}), 1, .9f, sector.IsNear()}, _holder.Stewards, VEST, false);
    }

    void AddSubstitutes() {
        for (const bool isGuest : {false, true})
            for (float x = .6f - bowl::DUGOUT_WIDTH / 2; x < bowl::DUGOUT_WIDTH / 2 - .4f; x += .74f)
                Add({{x + (isGuest ? bowl::DUGOUT_X : -bowl::DUGOUT_X), .03f, bowl::DUGOUT_Z - .3f}, 1, .9f},
                    _holder.Substitutes, _clubs[isGuest][0], isGuest);
    }

    void Add(const ViewerWatcherObject& watcher, const ViewerWatcherTypeSettings& type, const Color& shirt,
             bool isGuest) {
        constexpr float CARD_WIDTH = .75f;
        const float person = static_cast<float>(type.FirstPerson + RandomInteger(0, type.Persons));
        const float pace = static_cast<float>(_holder.CycleCount) /
                           static_cast<float>(RandomInteger(_holder.StartLifeTimeMin, _holder.StartLifeTimeMax));
        (watcher.IsNear ? nearCards : cards)
            .push_back({watcher.Position,
                        vec2(CARD_WIDTH, type.Height) * watcher.Scale,
                        {shirt.r, shirt.g, shirt.b, watcher.Light},
                        {person + RandomNumber(.01f, .99f), isGuest ? -pace : pace}});
    }

    const ViewerWatchersHolder _holder = ViewerWatchersHolder::Load();
    const std::array<ClubColors, 2> _clubs;
};
}  // namespace

void ViewerWatchersSpawner::Describe(Description& d) { d.FIELDS(_stands, _nearStand); }

void ViewerWatchersSpawner::Start() {
    if (ViewerController* viewer = ViewerController::Current())
        viewer->OnWatchersSpeed.Add(this, &ViewerWatchersSpawner::SetWatchersSpeed);
    const auto [homeKit, guestKit] = KitsOfTheClubs();
    const ClubColors home = ColorsOf(homeKit), guests = ColorsOf(guestKit);
    MeshMaterial& globals = GetWorld().Shared<Space>().globals;
    globals.Set("homeColor", home[0]).Set("homeTrim", home[1]).Set("guestColor", guests[0]).Set("guestTrim", guests[1]);

    const Seating seating(home, guests);
    _stands->SetCards(seating.cards);
    _nearStand->SetCards(seating.nearCards);
    _nearStand->material = _stands->material.Set("sheet", FindTexture("stadium/crowd"));
}

void ViewerWatchersSpawner::SetWatchersSpeed(float speed) {
    _speed = speed;
    _isMoving = true;
}

void ViewerWatchersSpawner::Update() {
    // While the match is paused nobody sets the speed, and the picture may rest.
    if (!std::exchange(_isMoving, !ViewerController::Current())) return;
    _clock = std::fmod(_clock + GetWorld().clock.Delta() * _speed, CLOCK_ROUND);
    GetWorld().Shared<Space>().globals.Set("crowdTime", _clock).Set("joy", _joy);
}

}  // namespace client
