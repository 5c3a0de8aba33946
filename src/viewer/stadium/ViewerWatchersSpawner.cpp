#include "viewer/stadium/ViewerWatchersSpawner.h"

#include "app/Game.h"
#include "base/Log.h"
#include "base/Random.h"
#include "match/Match.h"
#include "match/OpponentTeam.h"
#include "match/PlayerTeam.h"
#include "model/GameState.h"
#include "platform/space/Space.h"
#include "ui/figures/FootballerBody.h"
#include "ui/figures/PlayerRenderer.h"
#include "ui/styles/Styles.h"
#include "viewer/playback/ViewerController.h"
#include "viewer/stadium/scenery/Bowl.h"

namespace client {

namespace {
const Registered<ViewerWatchersSpawner> registeredViewerWatchersSpawner("ViewerWatchersSpawner");

class NearStandCards : public Billboards {
public:
    void Submit(DrawQueue& queue, const mat4& toWorld) override {
        if (bowl::SeesNearStand(queue.GetView().eye)) Billboards::Submit(queue, toWorld);
    }
};
const Registered<NearStandCards> registeredNearStandCards("NearStandCards");

// The sheet has a column for each person, and rows for the frames of his usual motion and then for those of his joy.
// The shader knows these numbers too.
constexpr int PERSONS = 32, FRAMES = 4;
constexpr ivec2 CELL(48, 96);
constexpr vec2 CARD_SIZE(.72f, 1.44f);
constexpr float CARD_BOTTOM = .78f, CLOCK_ROUND = 600;

constexpr double EMPTY_SEATS = .06, STRAYS = .05;  // The latter sit among the other club's people.
constexpr Color STEWARD{.95f, .5f, .08f};

Color AnyShirt(std::span<const Color> club) {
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

// Their shirts are pure blue, which the shader replaces with each card's own colour.
void DressSpectator(PlayerRenderer& figure, int person) {
    constexpr int RACES[] = {1, 4, 5, 2, 7, 5, 3, 4, 1, 9, 6};
    figure.SetLooks(tables::AnyLooks(RACES[person % std::ssize(RACES)], static_cast<uint32_t>(person)));
    figure.SetTshirtTexture(person % 7 == 3 ? 1 + person % 2 : 0);
    figure.SetTshirtPrimaryColor({0, 0, 1});
    figure.SetTshirtSecondaryColor(person % 7 == 3 ? Color{.85f, .85f, .85f} : Color{0, 0, .7f});
    figure.SetShortsColor({.13f, .13f, .13f});
    figure.SetWear(0, person % 5 < 3 ? PlayerRenderer::Arms::SLEEVES : PlayerRenderer::Arms::BARE);
}

std::shared_ptr<Texture> PhotographSpectators(Object& parent, std::span<const ViewerWatcherTypeSettings> types) {
    const FootballerBody& body = FootballerBody::Get();
    Object& studio = parent.AddChild("studio");
    studio.SetActive(false);
    std::vector<PlayerRenderer*> figures;
    for (int person = 0; person < PERSONS; ++person)
        DressSpectator(*figures.emplace_back(&studio.Add<PlayerRenderer>()), person);

    auto sheet = std::make_shared<Texture>(CELL * ivec2(PERSONS, 2 * FRAMES));
    sheet->UseMipmaps();
    const vec3 middle(CARD_SIZE.x * (PERSONS - 1) / 2, CARD_BOTTOM + CARD_SIZE.y / 2, 0);
    const View view = View::LookingAt(middle, middle - vec3(0, 0, 200),
                                      {.orthographicSize = CARD_SIZE.y / 2, .nearPlane = 190, .farPlane = 210},
                                      CELL * ivec2(PERSONS, 1));
    for (int row = 0; row < 2 * FRAMES; ++row) {
        DrawQueue queue(view);
        for (size_t person = 0; person < figures.size(); ++person) {
            const FigureState& state =
                body.motions.Get(row < FRAMES ? types[person % types.size()].state : "Fan Cheering");
            const Stance stance = state.At(state.motion->Seconds() * static_cast<float>(row) / FRAMES, state.dials);
            figures[person]->SetPose((person / types.size() % 2 ? stance.Mirrored() : stance).Solve(body.skeleton));
            figures[person]->SetFace(stance[Stance::MOUTH].x, 0);
            mat4 place = glm::mat4_cast(Turned({0, 160 + static_cast<float>(person * 17 % 40), 0}));
            place[3].x = CARD_SIZE.x * static_cast<float>(person);
            figures[person]->Submit(queue, place);
        }
        parent.GetWorld()->Shared<Space>().DrawInto(*sheet, queue, {0, row * CELL.y});
    }
    studio.Destroy();
    return sheet;
}

// The home side's, and the guests'.
std::pair<vamra::Tshirt, vamra::Tshirt> KitsOfTheClubs() {
    vamra::Tshirt own, other;
    own.set_primary_color(1);
    other.set_primary_color(4);
    if (!Game::Inited() || !Game::State().Match().OpponentTeam()) return {own, other};
    const Match& match = Game::State().Match();
    own = match.PlayerTeam().GetTshirt();
    other = match.OpponentTeam()->GetTshirt();
    return match.OpponentTeam()->IsGuest() ? std::pair(own, other) : std::pair(other, own);
}
}  // namespace

void ViewerWatchersSpawner::Describe(Description& d) {
    d("Settings", Settings)("_stands", _stands)("_nearStand", _nearStand);
}

void ViewerWatchersSpawner::Start() {
    if (ViewerController* viewer = ViewerController::Current())
        viewer->OnWatchersSpeed.Add(this, &ViewerWatchersSpawner::SetWatchersSpeed);
    std::erase_if(Settings, [](const ViewerWatcherTypeSettings& type) { return type.SpawnWeight <= 0; });
    if (Settings.empty() || Settings.size() > PERSONS)
        return Log(LogLevel::Error, "The crowd needs 1 to 32 types with a weight");

    const auto [home, guest] = KitsOfTheClubs();
    const ColorStyle& shirts = *Styles::All().Colors("Shirt");
    const Color colors[] = {
        shirts.GetColorByIndex(home.primary_color()), shirts.GetColorByIndex(home.secondary_color()),
        shirts.GetColorByIndex(guest.primary_color()), shirts.GetColorByIndex(guest.secondary_color())};
    GetWorld()
        .Shared<Space>()
        .globals.Set("homeColor", colors[0])
        .Set("homeTrim", colors[1])
        .Set("guestColor", colors[2])
        .Set("guestTrim", colors[3]);
    _nearStand->material = _stands->material.Set("sheet", PhotographSpectators(GetObject(), Settings));
    Seat(colors);
}

// A card's `color` is the shirt's and the light on the seat; its `data` the person with a fraction of chance, and 1 for
// the guests' side or -1 for none.
void ViewerWatchersSpawner::Seat(std::span<const Color, 4> clubColors) {
    const int types = static_cast<int>(Settings.size());
    std::vector<Billboards::Card> cards, nearCards;
    const auto card = [&](vec3 foot, const Color& shirt, float light, ptrdiff_t type, float side) {
        const auto person = static_cast<float>(type + types * RandomInteger(0, PERSONS / types));
        return Billboards::Card{
            foot, CARD_SIZE, {shirt.r, shirt.g, shirt.b, light}, {person + RandomNumber(.01f, .99f), side}};
    };
    for (const bowl::Sector& sector : bowl::Sectors()) {
        auto& ofSector = sector.IsNear() ? nearCards : cards;
        for (const bowl::Seat& seat : bowl::Seats(sector)) {
            if (RandomUnit() < EMPTY_SEATS) continue;
            const bool isGuest = (RandomUnit() < STRAYS) != bowl::IsGuestEnd(seat.place);
            const auto type = &RandomByWeight(Settings, &ViewerWatcherTypeSettings::SpawnWeight) - Settings.data();
            ofSector.push_back(card(seat.place + vec3(RandomNumber(-.07f, .07f), RandomNumber(-.08f, .08f), 0),
                                    AnyShirt(clubColors.subspan(isGuest * 2)), seat.light * RandomNumber(.75f, 1.05f),
                                    type, isGuest));
        }
        if (sector.outwards[0] == sector.outwards[1])
            ofSector.push_back(card(sector.At(.3f, {-3.5f, CARD_BOTTOM - .1f}), STEWARD, .9f, 0, -1));
    }
    for (const bool isGuest : {false, true})
        for (float x = .6f - bowl::DUGOUT_WIDTH / 2; x < bowl::DUGOUT_WIDTH / 2 - .4f; x += .74f)
            cards.push_back(card({x + (isGuest ? bowl::DUGOUT_X : -bowl::DUGOUT_X), .36f, bowl::DUGOUT_Z - .4f},
                                 clubColors[isGuest * 2], .85f, 0, isGuest));
    _stands->SetCards(cards);
    _nearStand->SetCards(nearCards);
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

void ViewerWatchersSpawner::Clear() {
    _stands->SetCards({});
    _nearStand->SetCards({});
}

}  // namespace client
