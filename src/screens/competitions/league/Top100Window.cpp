#include "app/Game.h"
#include "app/Routiner.h"
#include "app/assets/AssetsManager.h"
#include "app/assets/GObjectPoolManager.h"
#include "app/assets/Preloader.h"
#include "app/connection/ServerEventSystem.h"
#include "app/text/LocaleString.h"
#include "model/GameState.h"
#include "model/competitions/Flows.h"
#include "model/competitions/Top100Manager.h"
#include "platform/ui/Image.h"
#include "ui/SharedFlows.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/DynamicScrollView.h"
#include "ui/widgets/FlagItem.h"
#include "ui/widgets/TovikUIToggle.h"
#include "ui/windows/Window.h"

namespace client {
namespace {

// A club's row on a leaderboard; it leads to its manager's profile.
class TopPlayerBaseElement : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_cup, _pos, _posColorStyle, _arrow, _flag, _arrowColorStyle, _name, _level, _top, _elo, _unionName,
                 _ownMark, &TopPlayerBaseElement::OnClick);
    }

    void UpdateData(int place, const Top100PlayerItem& item) {
        constexpr ResourceNames CUPS[] = {ResourceNames::Top100CupG, ResourceNames::Top100CupS,
                                          ResourceNames::Top100CupB};
        _id = item.Id;
        const bool hasCup = place >= 1 && place <= 3, isOwn = _id == UserProfileId();
        _cup->GetObject().SetActive(hasCup);
        if (hasCup) _cup->SetSprite(Game::AssetsManager().GetSprite(CUPS[place - 1]));
        _posColorStyle->UpdateStyle(hasCup ? place + 1 : isOwn);
        _pos->SetText(PlaceText(place));
        _ownMark->SetActive(isOwn);

        const bool rises = item.RatingChange == Top100RatingChange::Up;
        _arrow->GetObject().SetActive(item.RatingChange != Top100RatingChange::None);
        _arrow->SetLocalScale({1, rises ? -1 : 1, 1});
        _arrowColorStyle->UpdateStyle(rises);

        _flag->SetFlagID(item.CountryId);
        _name->SetText(Literal(item.Name));
        _level->Format(item.Level);
        _top->SetText(std::to_string(item.Best11));
        item.UnionName.empty() ? _unionName->SetAlias("no_union") : _unionName->SetText(Literal(item.UnionName));
        _elo->SetText(std::to_string(item.Elo));
    }

private:
    virtual std::string PlaceText(int place) const { return std::to_string(place); }
    void OnClick() { ShowManagerProfile(_id, false); }

    Weak<Image> _cup;
    Weak<TovikUIText> _pos, _name, _level, _top, _unionName, _elo;
    Weak<UIColorStyle> _posColorStyle, _arrowColorStyle;
    Weak<RectTransform> _arrow;
    Weak<Object> _ownMark;
    Weak<FlagItem> _flag;
    int64_t _id = 0;
};

class TopPlayerElement : public TopPlayerBaseElement, public IPoolObject {
public:
    PrefabNames Group() const override { return PrefabNames::TopPlayerElement; }
};

// The user's own, below the list. Far down his place is an estimate.
class TopSelfPlayerElement : public TopPlayerBaseElement {
    static constexpr int MAX_VALUE = 99999;
    std::string PlaceText(int place) const override {
        return place > MAX_VALUE ? std::to_string(MAX_VALUE) + "+" : std::to_string(place);
    }
};

// Shows one of the four boards, and asks for new ones when they are due.
class Top100Panel : public Component, public IDynamicScrollViewDataSource {
public:
    void Describe(Description& d) override {
        d.FIELDS(_ratingToggle, _globalToggle, _localFlag, _scroll, _playerElement, &Top100Panel::OnToggleChange);
    }

    void Open() {
        _ratingToggle->SetIsOn(true);
        _globalToggle->SetIsOn(true);
        _isOpen = true;
        _scroll->Init(*this);
        if (Top().TimeToUpdate() > 0) UpdateContent();
        Game::ServerEventSystem().Add(ServerCmd::PlayerLeaderboard, this, &Top100Panel::UpdateContent);
        Game::ServerEventSystem().Add(ServerCmd::PurchaseNickname, this, &Top100Panel::OnNicknameChanged);
        Game::Routiner().AddOnTimerTick(this, &Top100Panel::OnTimerTick);
        OnNicknameChanged();
    }

    void Clear() {
        if (!std::exchange(_isOpen, false)) return;
        EndWaiting();
        _scroll->Clear();
        Game::ServerEventSystem().Remove(this);
        Game::Routiner().RemoveOnTimerTick(this);
    }

    int ItemCount() const override { return _isOpen ? static_cast<int>(Top().Items().size()) : 0; }
    Component& GetItem() override {
        return *Weak(Game::GOPool->PopOrCreate<TopPlayerElement>(PrefabNames::TopPlayerElement, _scroll->Content()));
    }
    void ReturnItem(Component& view) override { Game::GOPool->Push(static_cast<TopPlayerElement&>(view)); }
    void UpdateItem(int index, Component& view) override {
        static_cast<TopPlayerElement&>(view).UpdateData(index + 1, Top().Items().at(index));
    }

private:
    Top100PlayerRatingType RatingType() const {
        return _ratingToggle->IsOn() ? Top100PlayerRatingType::Elo : Top100PlayerRatingType::Best11;
    }
    const Top100Players& Top() const {
        const auto location = _globalToggle->IsOn() ? Top100RatingLocation::Global : Top100RatingLocation::Local;
        return Game::State().Top100Manager().GetTop100Players(RatingType(), location);
    }

    void OnToggleChange(bool selected) {
        if (selected && _isOpen) UpdateContent();
    }

    void OnNicknameChanged() {
        _localFlag->SetFlagID(Game::ClubInfo().country_id());
        OnTimerTick();
    }

    void OnTimerTick() {
        if (Top().TimeToUpdate() > 0) return;
        _isWaiting = true;
        _playerElement->GetObject().SetActive(false);
        if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Blur, "waiting_raiting_update");
        Game::State().Top100Manager().UpdateLeaderBoards();
    }

    void EndWaiting() {
        if (std::exchange(_isWaiting, false) && Game::Preloader) Game::Preloader->Hide();
    }

    void UpdateContent() {
        EndWaiting();
        const Top100Players& top = Top();
        const Top100PlayerItem* listed = top.GetSelfInList();
        Top100PlayerItem own = listed ? *listed : Top100PlayerItem::CreatePlayerItem(RatingType());
        if (!listed) own.UpdateRatingChange(top.PrevPlayerPlace(), top.GetSelfPlace());
        _scroll->ScrollTo(0);
        _scroll->UpdateData();
        _playerElement->GetObject().SetActive(true);
        _playerElement->UpdateData(top.GetSelfPlace(), own);
    }

    Weak<TovikUIToggle> _ratingToggle, _globalToggle;
    Weak<FlagItem> _localFlag;
    Weak<TopSelfPlayerElement> _playerElement;
    Weak<DynamicScrollView> _scroll;
    bool _isOpen = false, _isWaiting = false;
};

class Top100Window : public Window {
public:
    void Describe(Description& d) override {
        Window::Describe(d);
        d.FIELDS(_top100Players);
    }
    using Window::Open;
    void Open() override {
        Window::Open();
        _top100Players->Open();
    }
    void ReOpen(const WindowArgs& args) override {
        Window::ReOpen(args);
        _top100Players->Open();
    }
    void OnCloseAnimationEnd() override {
        _top100Players->Clear();
        Window::OnCloseAnimationEnd();
    }

private:
    Weak<Top100Panel> _top100Players;
};

const Components<TopPlayerElement, TopSelfPlayerElement, Top100Panel, Top100Window> registeredTop100Window;

}  // namespace
}  // namespace client
