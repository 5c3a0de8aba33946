#include "startup/LoadingProgressWindow.h"

#include "platform/assets/Assets.h"
#include "ui/cards/ShirtItem.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"

namespace client {

using Link = vamra::AuthTypeProfileLink;

const Registered<LoadingProgressWindow> registeredLoadingProgressWindow("LoadingProgressWindow");

void LoadingProgressWindow::Describe(Description& d) {
    Window::Describe(d);
    d.FIELDS(_panels);
}

void LoadingProgressWindow::Open(const WindowArgs& args) {
    Window::Open(args);
    while (!_panels->Children().empty()) _panels->Children().back()->Destroy();
    for (const Link& link : args.Get<std::vector<Link>>(0)) AddPanel(link);
    if (!args.Get<bool>(1)) AddPanel(Link());
}

void LoadingProgressWindow::AddPanel(const Link& link) {
    Object& panel = ContentTemplates().Make("AccountPanel", *_panels);
    TovikUIText& title = *panel.Find("texts/title")->Get<TovikUIText>();
    TovikUIText& detail = *panel.Find("texts/detail")->Get<TovikUIText>();
    panel.Find("icon/shirt")->Get<ShirtItem>()->UpdateShirt(link.short_profile().tshirt());
    if (link.has_short_profile()) {
        title.SetText(Literal(link.short_profile().display_name()));
        detail.SetAlias("profile_summary");
        detail.Format(link.short_profile().manager_level(), link.short_profile().best11());
    } else {
        title.SetAlias("profile_new");
        detail.SetAlias("profile_new_detail");
    }
    panel.Get<TovikUIButton>()->OnClick.Do(this, [this, link] {
        std::exchange(OnProfileChosen, {}).Raise(link);
        Close(true);
    });
}

}  // namespace client
