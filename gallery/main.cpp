// The gallery shows pieces of the user interface with sample data, in pictures or in a window.

#include "gallery/page.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <random>

namespace gallery {
namespace {

constexpr char const* usage = R"(usage: gallery list
       gallery draw FOLDER [PREFIX...]   draws all pages, or those whose names begin with a PREFIX, as FOLDER/NAME.png
       gallery show NAME                 opens a page in a window)";

using Arguments = std::span<std::string const>;

// The map is a local static, so it is created on first use. Exhibits in other source files
// register during static initialisation, whose order across files is not defined, and a global map
// might not exist yet. Being sorted, it also makes `list` and `draw` go by name.
std::map<std::string, Page>& pages()
{
    static std::map<std::string, Page> by_name;
    return by_name;
}

Result<void> list()
{
    for (auto const& [name, page] : pages())
        fmt::print("{}\n", name);
    return {};
}

/// Exercises partial redraws, which a window without a graphics device makes after each change.
void redraw_parts(toolkit::TestWindow& window, toolkit::Size size)
{
    constexpr int parts = 100;
    constexpr float longest_side = 60;
    // The default seed makes each run redraw the same rectangles, so a failure can be repeated.
    std::minstd_rand random;
    // Gives whole numbers from 0 upwards. The sides add 1, since a rectangle of no width or height
    // would test nothing. A rectangle near the edge may reach beyond the window.
    auto const up_to = [&random](float most) { return std::floor(std::uniform_real_distribution(0.f, most)(random)); };
    for (int part = 0; part < parts; ++part)
        window.pixels({up_to(size.w), up_to(size.h), 1 + up_to(longest_side), 1 + up_to(longest_side)});
}

Result<void> draw_page(Page const& page, std::string const& folder)
{
    // Declared before the view and the window, so it exists when `make_view` sets up tasks or key
    // bindings, and is destroyed after both.
    toolkit::TestDesktop const desktop;
    float opacity = 1;
    // Holds the opacity by reference: assigning to the variable later changes the next frame while
    // the view keeps its state.
    auto const fading = [&opacity, view = page.make_view()](toolkit::Window& window) {
        return view(window).opacity(opacity);
    };
    toolkit::TestWindow window(fading, page.size.w, page.size.h);
    if (page.pose)
        page.pose(window);
    std::string const path = fmt::format("{}/{}.png", folder, page.name);
    TRY(window.png(path));
    fmt::print("{}\n", path);

    // The picture is already written. What follows only exercises translucent and partial drawing,
    // and leaves no file.
    opacity = 0.5f;
    window.frame();
    redraw_parts(window, page.size);
    return {};
}

Result<void> draw(std::string const& folder, Arguments prefixes)
{
    bool any = false;
    for (auto const& [name, page] : pages()) {
        if (prefixes.empty() ||
            std::ranges::any_of(prefixes, [&](auto const& each) { return page.name.starts_with(each); })) {
            // The first page that fails ends the whole run, and later pages are not drawn.
            TRY(draw_page(page, folder));
            any = true;
        }
    }
    if (!any)
        return fail("there is no such page");
    // Expectations that fail outside a running test are collected by GoogleTest in this ad hoc
    // result. It is read after the loop, so the pictures are written even if an expectation
    // failed.
    if (testing::UnitTest::GetInstance()->ad_hoc_test_result().Failed())
        return fail("an expectation failed while a page was prepared for its picture");
    return {};
}

Result<void> show(std::string const& name)
{
    auto const found = pages().find(name);
    if (found == pages().end())
        return fail("there is no such page");
    // The page can be captured by reference, because the map is static and its entries do not
    // move.
    return toolkit::run({"com.ombrivantel.gallery", "Gallery"}, [&page = found->second] {
        toolkit::open_window({.title = page.name, .size = page.size, .title_bar = toolkit::TitleBar::System},
                             page.make_view());
    });
}

Result<void> run(Arguments arguments)
{
    if (arguments.size() == 1 && arguments[0] == "list")
        return list();
    if (arguments.size() >= 2 && arguments[0] == "draw")
        return draw(arguments[1], arguments.subspan(2));
    if (arguments.size() == 2 && arguments[0] == "show")
        return show(arguments[1]);
    // Wrong usage is an error like any other, so it is printed to stderr and the exit status is 1.
    return fail(usage);
}

} // namespace

Exhibit::Exhibit(Page page)
{
    // The page is copied into the map, so its name is still intact for the message. `emplace`
    // keeps the older entry when the name is taken.
    if (!pages().emplace(page.name, page).second)
        panic("two pages are named " + page.name);
}

} // namespace gallery

int main(int argc, char** argv)
{
    // Skips the program's name. The temporary vector lives until `run` has returned, which the
    // span of arguments relies on.
    auto const result = gallery::run(std::vector<std::string>(argv + 1, argv + argc));
    if (!result)
        fmt::print(stderr, "{}\n", result.error().text);
    return result ? 0 : 1;
}
