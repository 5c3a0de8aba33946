// What fills the sample sheets in content/templates/samples, where a window's own code would.
#include "app/Game.h"
#include "model/GameState.h"
#include "model/quests/QuestsManager.h"
#include "model/squad/PlayerTeam.h"
#include "platform/assets/Assets.h"
#include "tables/Parameters.h"
#include "ui/cards/PlayerCell.h"
#include "ui/cards/ShirtItem.h"
#include "ui/hints/MiniPlayerProfileHint.h"
#include "ui/hints/RewardHints.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/DynamicScrollView.h"
#include "ui/widgets/NotificationIcon.h"
#include "ui/widgets/TabsMenu.h"

namespace client {
namespace {

// Beside a recycling list: numbered rows of the ListRow family.
class SampleRows : public Component, public IDynamicScrollViewDataSource {
public:
    void Describe(Description& d) override { d("row", _row)("count", _count); }
    // The list sits on the same object and gets its rows through the overrides below.
    void Start() override { Get<DynamicScrollView>()->Init(*this); }

    int ItemCount() const override { return _count; }
    Component& GetItem() override {
        // The row's Image stands for the whole row, so the template named by `row` needs one on
        // its root object; the other methods get back to the object through it.
        return *ContentTemplates().Make(_row, Get<DynamicScrollView>()->Content()).Get<Image>();
    }
    // Rows are not kept for another use: GetItem makes a new one whenever it is asked.
    void ReturnItem(Component& view) override { view.GetObject().Destroy(); }
    void UpdateItem(int index, Component& view) override {
        // Indices start at 0, the numbers shown at 1.
        view.GetObject().Find("texts/title")->Get<TovikUIText>()->SetText(Format("Club number {0}", index + 1));
        view.GetObject()
            .Find("texts/detail")
            ->Get<TovikUIText>()
            ->SetText(Format("{0:N0} points", (_count - index) * 7));
    }

private:
    std::string _row;
    int _count = 0;
};

// Beside a tab.
class SampleBadge : public Component {
public:
    void Describe(Description& d) override { d("red", _red)("green", _green); }
    // The tab's button must be on the same object, as it is used without a check.
    void Start() override { Get<MenuTabButton>()->NotificationIcon().SetValue(_red, _green); }

private:
    int _red = 0, _green = 0;
};

// Beside a shirt.
class SampleKit : public Component {
public:
    void Describe(Description& d) override { d("id", _id); }
    void Start() override {
        // An unknown id leaves the shirt as its template made it.
        if (const auto* kit = Game::Parameters().PlayerKitsParams.GetKit(_id)) Get<BaseShirtItem>()->UpdateShirt(*kit);
    }

private:
    int _id = 0;
};

// Beside a hint's creator, with a club logged in: the hint is open for good, on a controller of its own.
class SampleHint : public Component {
public:
    void Start() override {
        // The creators must have their data, and the card its player, before the click below opens
        // the hint.
        GiveRows();
        if (auto* card = Get<PlayerCell>()) card->Init(Star());
        // The usual controller is remembered before the clone is made and put back last, so that
        // later hints go to it again. The click and the close time must come in between, or they
        // would reach the usual one.
        const auto usual = Game::HintsController;
        // The clone becomes a sibling of the original, which therefore needs a parent.
        usual->GetObject().CloneInto(*usual->GetObject().Parent());
        PointerEventData click;
        Execute(GetObject(), &PointerClickHandler::OnPointerClick, click);
        Game::HintsController->SetAutoCloseTime(0);
        Game::HintsController = usual;
    }

private:
    // Fills whichever creators the object has and passes over the others. The addresses lead into
    // the shared tables, not to copies, and at(0) asks for at least one entry in each list used.
    void GiveRows() const {
        const tables::Parameters& tables = Game::Parameters();
        if (auto* creator = Get<PvPTournamentRewardsHintCreator>()) {
            creator->Data.TierParams = &tables.PvPTournamentParameters.Tournaments.at(0).Tiers.back();
            creator->Data.EventParam = &tables.TouramentEventsParam.PvpTournamentsEvents.at(0);
        }
        if (auto* creator = Get<SubscriptionRewardsHintCreator>())
            creator->Data.TierParams = &tables.DailyLoginParams.Items.at(0).Tiers.at(0);
        // The club that is logged in must have an active quest.
        if (auto* creator = Get<QuestBadgeHintCreator>())
            creator->Data.QuestInfo = Game::State().Quests().ActiveQuests().at(0);
        if (auto* creator = Get<MiniProfileHintCreator>()) creator->Data.BuilderType = BuilderType::HalfTime;
    }
    // One of the squad, with all that a profile can show.
    static PlayerPtr Star() {
        // A copy of the last man in the order of positions, so that the rarity, talent, perks and
        // stamina set below do not change the squad's own footballer.
        auto record = std::make_shared<vamra::Kicker>(Game::State().Team().SortedByPosition().back()->Kicker());
        record->set_rarity(3);
        record->set_talent(7);
        auto star = std::make_shared<Player>(record);
        star->SetPerks({{engine::Perk::TERRIBLE_SHOT, 3}, {engine::Perk::SPRINTER, 1}});
        star->SetStamina(.64);
        return star;
    }
};

const Registered<SampleKit> registeredSampleKit("SampleKit");
const Registered<SampleHint> registeredSampleHint("SampleHint");
const Registered<SampleRows> registeredSampleRows("SampleRows");
const Registered<SampleBadge> registeredSampleBadge("SampleBadge");

}  // namespace
}  // namespace client
