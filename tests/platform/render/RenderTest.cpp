#include "base/Content.h"
#include "platform/assets/Bundle.h"
#include "platform/render/Atlas.h"
#include "platform/render/DrawList.h"
#include "platform/render/PackedPicture.h"
#include "platform/scene/Application.h"
#include "platform/system/Display.h"
#include "platform/ui/Image.h"
#include "platform/ui/MeshEffects.h"
#include "platform/ui/Text.h"
#include "tests/platform/ui/Screen.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <gmock/gmock.h>

namespace platform {
namespace {

constexpr uint32_t RED = 0xff0000ff, GREEN = 0xff00ff00, BLUE = 0xffff0000, WHITE = ~0u, BLACK = 0xff000000;

// Black, with real pixels. Places count from the screen's middle, y up, as in the templates.
struct Drawn : Screen {
    Drawn() { Make("<object at='stretch'><Image color='black'/></object>"); }
    void Look() { picture = display.Screenshot(); }
    uint32_t At(int x, int y) const { return picture.At(400 + x, 299 - y); }

    Display display{world, {.size = {800, 600}, .mode = Display::Mode::OFFSCREEN}};
    Picture picture;
};

// Red corners of 4 units around a green cross.
SpriteRef Frame() {
    return std::make_shared<Sprite>("frame", vec2(12), Sprite::Border{4, 4, 4, 4}, [](ivec2 size) {
        Picture picture(size, RED);
        for (int y = 0; y < size.y; ++y)
            for (int x = 0; x < size.x; ++x)
                if (x * 3 / size.x == 1 || y * 3 / size.y == 1) picture.At(x, y) = GREEN;
        return picture;
    });
}

TEST(Picture, CanBecomeNarrowerAndHigherAtOnce) {
    const Picture picture({300, 4}, RED);
    for (int width = 1; width <= 310; ++width)
        EXPECT_THAT(picture.Resized({width, 5}).pixels, testing::Each(RED)) << width;
}

TEST(Picture, IsUnpackedAtAnySizeAndNeverFromHalfAFile) {
    Picture picture({601, 333}, RED);
    std::fill(picture.pixels.begin() + 601 * 166, picture.pixels.end(), BLUE);
    const std::string file = PackPicture(picture);
    EXPECT_EQ(UnpackPicture(file, picture.size).pixels, picture.pixels);
    for (const ivec2 size : {ivec2(301, 167), ivec2(200, 111), ivec2(3, 4), ivec2(700, 40)}) {
        const Picture unpacked = UnpackPicture(file, size);
        ASSERT_EQ(unpacked.size, size);
        EXPECT_EQ(unpacked.pixels.front(), RED);
        EXPECT_EQ(unpacked.pixels.back(), BLUE);
    }
    EXPECT_THROW(UnpackPicture(file.substr(0, file.size() / 2), {8, 8}), std::runtime_error);
}

TEST(Display, DrawsNothingWhileItsWindowIsOutOfSight) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Screen screen;
    Display display(screen.world, {.size = {800, 600}});
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    SDL_HideWindow(window);
    screen.Make("<object size='100'><Image color='red'/></object>");
    screen.world.Frame(.1);
    EXPECT_EQ(display.GetRenderer().LastFrame().quads, 0u);
    SDL_ShowWindow(window);
    screen.world.Frame(.1);
    EXPECT_EQ(display.GetRenderer().LastFrame().quads, 1u);
}

TEST(Display, ShowsTheSameAfterTheDriverFailed) {
    Screen screen;
    Display display(screen.world, {.size = {800, 600}});
    screen.Make(
        "<object size='100'><Image sprite='ui/circle'/><Mask shape='true'/>"
        "<object size='100'><Text text='Goal' size='30'/></object></object>");
    screen.world.Frame(.1);
    const Picture before = display.Screenshot();

    static auto* const healthy = epoxy_glGetGraphicsResetStatusKHR;
    epoxy_glGetGraphicsResetStatusKHR = []() -> GLenum {
        epoxy_glGetGraphicsResetStatusKHR = healthy;
        return GL_UNKNOWN_CONTEXT_RESET;
    };
    int losses = 0;
    screen.world.Shared<Application>().OnPicturesLost.Do(&screen.world.Root(), [&] { ++losses; });
    screen.world.Frame(.1);
    screen.world.Frame(.1);
    EXPECT_EQ(losses, 1);
    EXPECT_TRUE(display.Screenshot().pixels == before.pixels);
}

TEST(Render, BlendsInTreeOrderWithAlphaAndMaterials) {
    Drawn screen;
    screen.Make("<object size='100' position='0 100'><Image color='red'/></object>");
    screen.Make("<object size='20' position='0 100'><CanvasGroup alpha='0.5'/><Image color='blue'/></object>");
    screen.Make("<object size='20' position='30 100'><Image color='lime' material='Additive'/></object>");
    screen.Make("<object size='20' position='-30 100'><Image color='lime' material='Grey'/></object>");
    screen.Look();
    EXPECT_EQ(screen.At(-50, 149), RED);
    EXPECT_EQ(screen.At(-51, 149), BLACK);
    EXPECT_EQ(screen.At(-50, 150), BLACK);
    EXPECT_EQ(screen.At(0, 100), 0xff80007f);
    EXPECT_EQ(screen.At(30, 100), 0xff00ffff);
    EXPECT_EQ(screen.At(-30, 100), 0xff969696);
}

TEST(Render, SlicesKeepTheirCornersAndFillCutsOff) {
    Drawn screen;
    Image& image = screen.Make("<object size='200 100'/>").Add<Image>();
    image.SetSprite(Frame());
    image.SetFillAmount(.75f);
    screen.Look();
    EXPECT_EQ(screen.At(-97, 46), RED);
    EXPECT_EQ(screen.At(-96, 46), GREEN);
    EXPECT_EQ(screen.At(-97, 45), GREEN);
    EXPECT_EQ(screen.At(49, 0), GREEN);
    EXPECT_EQ(screen.At(50, 0), BLACK);
}

TEST(Render, MasksNestAndEndWithTheirObject) {
    Drawn screen;
    screen.Make(R"(
      <object size='200' position='0 50'><Image sprite='ui/circle'/><Mask shape='true' showGraphic='false'/>
        <object size='400'><Image color='red'/></object>
        <object size='40' rotation='0 0 45'><Image/><Mask shape='true'/><object size='400'><Image color='lime'/></object></object>
        <object size='60 20' position='100 0'><Mask/><object size='400'><Image color='blue'/></object></object>
      </object>)");
    screen.Make("<object size='10' position='95 145'><Image/></object>");
    screen.Look();
    const std::pair<ivec2, uint32_t> expected[] = {{{-95, 145}, BLACK}, {{0, 145}, RED},   {{0, 72}, GREEN},
                                                   {{19, 69}, RED},     {{80, 55}, BLUE},  {{80, 65}, RED},
                                                   {{110, 50}, BLACK},  {{95, 145}, WHITE}};
    for (const auto& [at, color] : expected) EXPECT_EQ(screen.At(at.x, at.y), color) << at.x << " " << at.y;
    EXPECT_GT(std::ranges::count_if(screen.picture.pixels, [](uint32_t c) { return c > BLACK + 40 && c < RED - 40; }),
              200)
        << "the circle's edge is smooth";
}

TEST(Render, ACaptureIsUprightAndBlurSoftensItsEdges) {
    Drawn screen;
    Object& top = screen.Make("<object anchors='0 0.5 1 1' size='0'><Image color='red'/></object>");
    Renderer& renderer = *Renderer::Of(screen.world);
    const auto blurred = renderer.Blurred(*renderer.Capture({400, 300}), 2, 1);
    top.Destroy();
    screen.Make("<object at='stretch'/>").Add<RawImage>().SetTexture(blurred);
    screen.Look();
    EXPECT_EQ(blurred->Size(), ivec2(200, 150));
    EXPECT_GE(screen.At(0, 100) & 255, 250u);
    EXPECT_EQ(screen.At(0, -100) & 255, 0u);
    EXPECT_THAT(screen.At(0, -10) & 255, testing::AllOf(testing::Gt(20u), testing::Lt(110u)));
}

TEST(Render, TextIsTheSameWhereverItStandsAndSharpWhenScaled) {
    Drawn screen;
    const auto look = [&](const std::string& place, int size) {
        Object& text = screen.Make("<object " + place + "><Text text='Goal 你' size='" + ToText(size) + "'/></object>");
        screen.Look();
        text.Destroy();
        return screen.picture.pixels;
    };
    const auto plain = look("size='400 100'", 40);
    EXPECT_GT(std::ranges::count(plain, WHITE), 200);
    EXPECT_TRUE(plain == look("size='400 100' position='0.3 -0.2'", 40));
    EXPECT_TRUE(plain == look("size='200 50' scale='2'", 20));
}

TEST(DrawList, TakesOneCallForAWindowAndNoWorkWhileItRests) {
    Screen screen;
    Object& list = screen.Make("<object size='400'><Mask/><ColumnLayout/></object>");
    for (int i = 0; i < 200; ++i)
        screen.Make(R"(<object><Image sprite='icons/star-fill'/><LayoutElement minHeight='40' minWidth='100'/>
                         <object size='8'><Image/></object><object size='20'><Text text='A' size='12'/></object></object>)",
                    list);
    screen.world.Frame(0);
    DrawList drawn;
    Canvases& canvases = screen.world.Shared<Canvases>();
    ASSERT_TRUE(drawn.Update(canvases));
    EXPECT_EQ(drawn.Batches().size(), 1u);
    EXPECT_EQ(drawn.Vertices().size(), 10u * 3 * 4);
    screen.world.Frame(.1);
    EXPECT_FALSE(drawn.Update(canvases));
    list.Children()[0]->Get<Image>()->SetColor({1, 0, 0, 1});
    EXPECT_TRUE(drawn.Update(canvases));
}

TEST(Atlas, ASpriteThatGrowsIsNotDrawnAnewForEachSize) {
    World world;
    int drawn = 0;
    const auto sprite =
        std::make_shared<Sprite>("", vec2(1), Sprite::Border{}, [&](ivec2 size) { return ++drawn, Picture(size); });
    for (int size = 20; size < 400; ++size) EXPECT_GE(world.Shared<Atlas>().Of(sprite, ivec2(size)).size.x, size);
    EXPECT_LT(drawn, 25);
}

TEST(Effects, FollowEachOtherInComponentOrder) {
    Screen screen;
    const UiMesh& mesh = screen
                             .Make(R"(<object size='100'><Image color='#ffffff80'/>
        <Gradient type='Vertical' colors='red lime@0.25 blue'/><Outline color='black' distance='3'/></object>)")
                             .Get<Image>()
                             ->Mesh(1);
    ASSERT_EQ(mesh.vertices.size(), 5u * 2 * 4);
    EXPECT_EQ(mesh.Bounds(), (Rect{vec2(-53), vec2(53)}));
    EXPECT_EQ(mesh.vertices[0].color, 0x80000000);
    EXPECT_EQ(mesh.vertices[32].color, 0x800000ff);
    EXPECT_EQ(mesh.vertices[33].position.y, -25);
    EXPECT_EQ(mesh.vertices[33].color, 0x8000ff00);
}

TEST(Text, AsksLayoutForItsLinesAtTheWidthItGets) {
    Screen screen;
    Object& column = screen.Make(R"(<object size='150'><ColumnLayout/><SizeFitter height='Preferred'/>
                                      <object name='label'><Text text='Kick-off'/></object></object>)");
    screen.world.Frame(0);
    const float line = column.transform.Size().y;
    column.Find("label")->Get<Text>()->SetText("Kick-off Kick-off Kick-off");
    screen.world.Frame(0);
    EXPECT_GT(line, 28);
    EXPECT_NEAR(column.transform.Size().y, 3 * line, .01);
}

TEST(Sprite, EveryDrawingOfTheContentCanBeShown) {
    for (const auto& file : ContentFiles("pictures", ".svg")) {
        const SpriteRef sprite =
            Sprite::Find(file.lexically_relative(ContentPath("pictures")).replace_extension().string());
        ASSERT_TRUE(sprite) << file;
        EXPECT_THAT(sprite->Pixels({16, 16}).pixels, testing::Contains(testing::Ne(0u))) << file;
    }
}

TEST(Sprite, ComesFromBundlesAndNeverFromOutsideItsFolders) {
    EXPECT_FALSE(Sprite::Find("promo/a"));
    const Bundle bundle("b", Bundle::Pack({{"pictures/promo/a.png", Picture({3, 2}, 0x80008000).EncodePng()},
                                           {"pictures/promo/broken.png", "no picture"}}));
    ASSERT_TRUE(Sprite::Find("promo/a"));
    EXPECT_EQ(Sprite::Find("promo/a")->Size(), vec2(3, 2));
    EXPECT_EQ(Sprite::Find("promo/a")->Pixels({3, 2}).At(1, 1), 0x80008000);
    EXPECT_TRUE(Sprite::Find("flags/de"));
    for (const char* name : {"promo/broken", "flags/../iso-flags-png-320x240/de", "icons/", "icons/no-such", ""})
        EXPECT_FALSE(Sprite::Find(name)) << name;
}

}  // namespace
}  // namespace platform
