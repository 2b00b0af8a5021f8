// Samples of everything that the toolkit can do with layout, painting and text.

#include "gallery/page.h"

#include <cmath>
#include <numbers>

namespace gallery {
namespace {

using namespace toolkit;

constexpr Color ground = rgb(0x101722), ink = rgb(0xd6e0f0), muted = rgb(0x7d8fa8), slate = rgb(0x22344c);
constexpr Color blue = rgb(0x33a8f0), amber = rgb(0xf0aa64), green = rgb(0x47d184), red = rgb(0xff6b63);
constexpr Size sample_size{170, 96};

Element sample(std::string_view caption, Element content)
{
    return div()
        .col()
        .w(sample_size.w)
        .gap(8)
        .child(div().h(sample_size.h).child(content))
        .child(text(caption).font_size(12).color(muted));
}

Element sheet(Items<Element> samples)
{
    return div().row().wrap().gap(22, 20).pad(24).bg(ground).color(ink).font_size(13).children(samples);
}

Element box()
{
    return div().full().bg(slate);
}

Element chip(std::string_view label, Color color = blue)
{
    return text(label).pad_x(6).bg(color.fade(0.3f)).border(1, color);
}

std::vector<Point> star(Rect box)
{
    constexpr int points = 10;
    std::vector<Point> corners;
    for (int index = 0; index < points; ++index) {
        float const angle = 2 * std::numbers::pi_v<float> * static_cast<float>(index) / points;
        float const radius = box.h * (index % 2 ? 0.2f : 0.45f);
        corners.push_back({box.center().x + radius * std::sin(angle), box.center().y - radius * std::cos(angle)});
    }
    return corners;
}

Element looks(Window&)
{
    Image const scenery = asset("images/backgrounds/lake-keep.png");
    Image const atlas = asset("images/products/sc2/portraits/atlas-01.png");
    Pixels const corners{2, 2, {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 0}};
    return sheet({
        sample("colour from HSLA", box().bg(hsla(0.56f, 0.74f, 0.35f, 1))),
        sample("gradient at 180°", box().bg(Gradient{180, blue, blue.fade(0)})),
        sample("at 45°, stops 0.4 to 0.6", box().bg(Gradient{45, amber, blue, 0.4f, 0.6f})),
        sample("radius per corner", box().radius(0, 12, 48, 24).border(2, blue)),
        sample("border per side", box().border(1, 4, 8, 0, amber)),
        sample("dashed", box().border(1, green).dashed().radius(10)),
        sample("outer shadows, cut out", div().full().radius(6).shadows({{blue, -5, -5, 12}, {red, 5, 5, 12}})),
        sample("inner shadow, spread",
               box().radius(6).shadow({.color = green, .blur = 18, .spread = 3, .inset = true})),
        sample("opacity down the tree", box().center().opacity(0.5f).child(chip("half", amber))),
        sample("rounded clip", box().clip().radius(30).child(div().h(pct(50)).bg(amber))),
        sample("hovered", box().id("hovered").center().child("text turns too").hover([](Refinement look) {
            look.bg(blue).color(ground);
        })),
        sample("animated", box().animate("fill", {.duration = 2s, .repeat = true},
                                         [](Element bar, float progress) {
                                             bar.w(pct(100 * progress)).bg(mix(blue, green, progress));
                                         })),
        sample("stretch", image(scenery).size(80, pct(100))),
        sample("contain", box().w(100).child(image(scenery, Fit::Contain).full())),
        sample("cover, rounded", image(scenery, Fit::Cover).size(96, 96).radius(48)),
        sample("grey", image(scenery, Fit::Cover, Tone::Grey).full()),
        sample("own size within a maximum", image(scenery).max_h(70)),
        sample("atlas cell", image(atlas.cell({64, 128, 64, 64}))),
        sample("from pixels", image(picture(corners)).full()),
        sample("JPEG in memory",
               image(picture_file(read_asset("images/products/scr/avatars/avatar_zerg_queen.jpg").value_or(Bytes())))),
        sample("nine-patch",
               nine_patch(asset("images/nine-patch/controls/button-active.png"), {18, 18, 18, 18}).full()),
        sample("absent image", box().child(image(asset("no-such-picture")).full())),
        sample("filled path", canvas([](Painter& painter, Rect bounds) {
                                  painter.fill(star(bounds), Gradient{180, amber, red});
                              }).full()),
        sample("stroked path", canvas([](Painter& painter, Rect bounds) {
                                   painter.stroke(star(bounds), 3, green, Ends::Closed);
                               }).full()),
    });
}

Element layouts(Window&)
{
    auto const three = [] { return box().row().items(Align::Start).children({chip("a"), chip("b"), chip("c")}); };
    auto const numbered = [](size_t index) { return chip("item " + std::to_string(index)); };
    auto const scrolled = [](Id id) {
        auto const scroll = element_state<ScrollState>(id);
        scroll->to_item(7, Reveal::Top);
        return scroll;
    };
    return sheet({
        sample("row with a gap", three().gap(8)),
        sample("between, at the end", three().justify(Justify::Between).items(Align::End)),
        sample("centred column", three().col().center()),
        sample("stretched", three().items(Align::Stretch).justify(Justify::End)),
        sample("grow 1 and 2",
               box().row().children({chip("1").flex1(), chip("2", amber).flex1().grow(2), chip("fixed", green)})),
        sample("wrap", three().wrap().gap(6).children({chip("delta"), chip("epsilon"), chip("zeta"), chip("eta")})),
        sample("baseline", box()
                               .row()
                               .items(Align::Baseline)
                               .gap(4)
                               .children({text("Big").font_size(32), text("small"), chip("boxed")})),
        sample("automatic margin", three().child(chip("right", amber).margin_left(automatic))),
        sample("negative margin", three().child(chip("over", amber).margin(14, 0, 0, -10))),
        sample("relative offset",
               box().row().items(Align::Start).children({chip("a"), chip("b", amber).top(20).left(8), chip("c")})),
        sample("absolute, outside", box()
                                        .child(chip("9", red).absolute().top(-8).right(-8))
                                        .child(chip("spanned").absolute().left(10).right(10).bottom(10))),
        sample("150 %, clipped", box().clip().pad(8).child(chip("half as wide again as its parent").w(pct(150)))),
        sample("uniform list at item 7",
               uniform_list(scrolled("uniform"), 1000, 22, numbered).full().pad(6).gap(4).bg(slate)),
        sample("few rows stand below", rows({}, {.count = 2, .item = numbered}).full().pad(6).gap(4).bg(slate)),
        sample("built within its bounds",
               with_bounds([](Rect bounds) { return chip(std::to_string(static_cast<int>(bounds.w)) + " wide"); })
                   .full()
                   .bg(slate)),
    });
}

Element texts(Window&)
{
    constexpr std::string_view pangram = "Sphinx of black quartz, judge my vow";
    auto const page = div().col().gap(4).pad(24).bg(ground).color(ink).font_size(15);
    for (std::string const name : {"BlizzardGlobal", "Eurostile", "Eurostile Extd", "Friz Quadrata TT", "Menlo"})
        page.child(div()
                       .row()
                       .gap(20)
                       .font(family(name))
                       .child(text(pangram))
                       .child(text("Bold").weight(700))
                       .child(text("Italic").italic())
                       .child(text("Γειά σου Привет ← → ↵ ✓ ✕ ☐ ☑ ▾ ♦")));
    return page
        .child(text("colour bold mono background underline strike overlap",
                    {{.begin = 0, .end = 6, .color = amber},
                     {.begin = 7, .end = 11, .weight = 700},
                     {.begin = 12, .end = 16, .family = family("monospace")},
                     {.begin = 17, .end = 27, .background = slate},
                     {.begin = 28, .end = 37, .underline = true, .line_color = green},
                     {.begin = 38, .end = 44, .strike = true, .line_color = red},
                     {.begin = 45, .end = 52, .color = blue},
                     {.begin = 49, .end = 52, .background = slate}}))
        .child(
            sheet({
                      sample("wrapped", box().child(pangram)),
                      sample("centred, line height 30", box().text_align(Align::Center).line_height(30).child(pangram)),
                      sample("right, underlined", box().text_align(Align::End).underline().child(pangram)),
                      sample("ellipsis", box().ellipsis().child(pangram)),
                      sample("one line, clipped", box().nowrap().clip().child(pangram)),
                      sample("a word too long",
                             box().child("https://example.org/a-very-long-address/withoutanyplacetobreakitatall")),
                  })
                .pad(20, 0, 0, 0));
}

View menus()
{
    set_menus({{"Gallery", {{"About", "gallery::About"}, {}, {"Quit", "gallery::Quit"}}},
               {"Edit", {{"Copy", "gallery::Copy"}}}});
    on_action("gallery::About", [] { show_message("About", "The gallery shows pieces of the user interface."); });
    on_action("gallery::Quit", quit);
    return [](Window&) { return div().center().bg(ground).color(muted).area(Area::Drag).child("F10"); };
}

Exhibit const looks_page{{"toolkit-looks",
                          {1180, 610},
                          [] { return looks; },
                          [](TestWindow& window) {
                              window.hover("hovered");
                              window.advance(1s);
                          }}};
Exhibit const layouts_page{{"toolkit-layouts", {1180, 470}, [] { return layouts; }}};
Exhibit const texts_page{{"toolkit-texts", {1180, 360}, [] { return texts; }}};
Exhibit const menus_page{{"toolkit-menus", {520, 200}, menus, [](TestWindow& window) {
                              window.key("f10");
                              window.key("down");
                          }}};

} // namespace
} // namespace gallery
