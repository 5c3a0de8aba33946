#include "screens/shop/ResourcePackItem.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/connection/ServerEventSystem.h"
#include "model/CurrentRows.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/shop/ShopManager.h"
#include "ui/rewards/RewardLight.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"

namespace client {
namespace {

SpriteRef PictureOf(const tables::ResourcePackParam& pack) {
    return Game::AssetsManager().GetSprite(ResourceNames::ResourcesFolder, pack.Image + ".png");
}

// Arguments: the const tables::ResourcePackParam*, and the std::function<void()> that buys it.
class ResourcesConfirmPopUp : public BasePopupWindow {
public:
    void Describe(Description& d) override {
        BasePopupWindow::Describe(d);
        d.FIELDS(_header, _count, _confirmBtnText, _packImg, _lights, &ResourcesConfirmPopUp::OnConfirmBtnClick);
    }

    using BasePopupWindow::Open;
    void Open(const WindowArgs& args) override {
        BasePopupWindow::Open(args);
        const tables::ResourcePackParam& pack = *args.Get<const tables::ResourcePackParam*>(0);
        const vamra::ResourceType type = pack.ResourceType();
        _onConfirmBtnAction = args.Get<std::function<void()>>(1);
        _header->SetAlias(type == vamra::MONEY ? "shop_res_pack_money"
                          : type == vamra::XP  ? "shop_res_pack_xp"
                                               : "shop_res_pack_pro_points");
        _count->Format(GetResourceIconNormal(type), ToStringNumber(GetCurrentAmount(pack)));
        _confirmBtnText->Format(GetResourceIconBig(vamra::BOOSTERS), ToStringNumber(pack.Price));
        _packImg->SetSprite(PictureOf(pack));
        for (const auto& light : _lights) light->SetColor(ResourceColor(type).WithAlpha(light->GetColor().a));
    }

private:
    void OnConfirmBtnClick() {
        _onConfirmBtnAction();
        Close(true);
    }

    Weak<TovikUIText> _header, _count, _confirmBtnText;
    Weak<Image> _packImg;
    std::vector<Weak<Graphic>> _lights;
    std::function<void()> _onConfirmBtnAction;
};

const Components<ResourcesConfirmPopUp, ResourcePackItem> registeredResourcePack;

}  // namespace

void ResourcePackItem::Describe(Description& d) {
    d.FIELDS(_topBadgeText, _amountText, _buttonText, _packImage, _glow, &ResourcePackItem::OnButtonClick);
}

void ResourcePackItem::Init(const tables::ResourcePackParam& packParam) {
    _resourcePackParam = &packParam;
    _topBadgeText->GetObject().Parent()->SetActive(!packParam.Label.empty());
    if (!packParam.Label.empty()) _topBadgeText->SetAlias(packParam.Label);
    _packImage->SetSprite(PictureOf(packParam));
    _glow->SetColor(ResourceColor(packParam.ResourceType()).WithAlpha(_glow->GetColor().a));
    _amountText->SetText(NumberWithSpaces(GetCurrentAmount(packParam)));
    _buttonText->Format(GetResourceIconNormal(vamra::BOOSTERS), NumberWithSpaces(packParam.Price));
}

void ResourcePackItem::OnButtonClick() {
    WindowsManager& windows = Game::WindowsManager();
    if (Game::State().GetResourceCount(vamra::BOOSTERS) < _resourcePackParam->Price)
        windows.OpenWindow(PrefabNames::NotEnoughBoosters);
    else
        windows.OpenWindow(PrefabNames::ResourcesConfirmPopUp, _resourcePackParam,
                           std::function<void()>([self = Weak(this)] { self->Purchase(); }));
}

void ResourcePackItem::Purchase() {
    if (!Game::State().ShopManager().PurchaseResourcePack(_resourcePackParam->Id)) return;
    Game::ServerEventSystem().Add(ServerCmd::BuyResourcePack, this, &ResourcePackItem::OnBuyResourcePack);
}

void ResourcePackItem::OnBuyResourcePack() {
    Game::ServerEventSystem().Remove(this);
    Game::WindowsQueue().AddWindow(PrefabNames::ResourcePackRewardWindow, true, _resourcePackParam);
}

}  // namespace client
