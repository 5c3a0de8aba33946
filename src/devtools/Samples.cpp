// What fills the sample sheets in content/templates/samples, where a window's own code would.
#include "platform/assets/Assets.h"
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
    void Start() override { Get<DynamicScrollView>()->Init(*this); }

    int ItemCount() const override { return _count; }
    Component& GetItem() override {
        return *ContentTemplates().Make(_row, Get<DynamicScrollView>()->Content()).Get<Image>();
    }
    void ReturnItem(Component& view) override { view.GetObject().Destroy(); }
    void UpdateItem(int index, Component& view) override {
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
    void Start() override { Get<MenuTabButton>()->NotificationIcon().SetValue(_red, _green); }

private:
    int _red = 0, _green = 0;
};

const Registered<SampleRows> rows("SampleRows");
const Registered<SampleBadge> badge("SampleBadge");

}  // namespace
}  // namespace client
