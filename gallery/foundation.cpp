/*
 * Draws the basic widgets on one page: four text inputs, a scrolling list for each product and a
 * long chat transcript. The page object owns the inputs, the scroll positions and the chat, and
 * the view's closure owns the page, so their state lasts while `render` builds new elements for
 * each frame. The pose then drags, clicks and types like a user, which puts a selection and an
 * unfinished composition into the picture.
 */
#include "gallery/page.h"
#include "ui/foundation/fonts.h"
#include "ui/foundation/text_input_actions.h"
#include "ui/patterns/presets.h"
#include "ui/products/sc2/palette.h"
#include "ui/testing/sample_chat.h"

namespace gallery {
namespace {

using namespace toolkit;
using namespace ui;

Element pane(std::string_view caption, std::string_view remark, Element body)
{
    auto const header = pattern_pane_style().child(caption).child(pattern_row_style().child(remark));
    // The body takes the height that the header leaves. Its minimum of 0 lets it become shorter
    // than its content, so a long list scrolls inside the pane instead of stretching it.
    return pattern_cell_style().border(0, 1, 0, 0, pattern_border_color).child(header).child(body.flex1().min_h(0));
}

/// Text inputs, scrollbars and a transcript, in the style presets for lists and panes.
class FoundationPage {
public:
    FoundationPage()
    {
        highlighted_->set_text("/w @Sable see you in the lobby");
        // Ranges run from a start to an end that is not included: 0 to 2 is "/w", and 3 to 9 is
        // "@Sable".
        highlighted_->highlights = {{0, 2, ui::sc2::palette::pink},
                                    {3, 9, ui::sc2::palette::accent_light, ui::sc2::palette::selected_ground}};
        selected_->set_text("A selection stays when the focus leaves");
        // Covers the word "selection", which begins at 2 and ends before 11.
        selected_->state.select(2, 11);
        long_->set_text("A line that is longer than its field scrolls to keep the caret in view");
    }

    Element render()
    {
        auto const fields = div().col().gap(12).pad(16).font(fonts::body).font_size(13);
        for (auto const& input : {empty_, highlighted_, selected_, long_})
            fields.child(pattern_search_field_style(input->focused()).child(input->render()));

        auto const lists = div().row().flex1().min_h(0).gap(12);
        for (auto const product : all_products)
            lists.child(list(product));

        return pattern_frame_style()
            .row()
            .child(pane("Inputs", "and scrollbars", fields.child(lists)).w(360).fixed())
            .child(pane("Transcript", "2,000 lines", div().child(chat_.render())).flex1());
    }

private:
    Element list(ProductKind product) const
    {
        auto const& scroll = scrolls_[index_of(product)];
        // The lists get 40, 80 and 120 rows for the indices 0, 1 and 2, so their scrollbars
        // differ. The row height of 28 is given to the list and again to the row, and both must
        // agree.
        auto const rows = uniform_list(scroll, 40 * (index_of(product) + 1), 28, [](size_t index) {
            return div().h(28).row().items(Align::Center).pad_x(10).child("Row " + std::to_string(index + 1));
        });
        // Takes the same scroll object as the list, which ties the bar to the list's position.
        return attach_scrollbar(rows.flex1().h(pct(100)), scroll, ScrollbarStyle::for_product(product))
            .child(pattern_fill_style());
    }

    // The caption "2,000 lines" in `render` repeats this number and must change with it.
    SampleChat chat_{2000};
    std::shared_ptr<TextInputView> empty_ = TextInputView::create("A placeholder");
    std::shared_ptr<TextInputView> highlighted_ = TextInputView::create({});
    std::shared_ptr<TextInputView> selected_ = TextInputView::create({});
    std::shared_ptr<TextInputView> long_ = TextInputView::create({});
    PerProduct<Scroll> scrolls_{new_scroll(), new_scroll(), new_scroll()};
};

Exhibit const foundation{{
    .name = "foundation",
    .make_view =
        [] {
            text_input::default_key_bindings();
            return [page = std::make_shared<FoundationPage>()](Window&) { return page->render(); };
        },
    .pose =
        [](TestWindow& window) {
            // Dragging between the centres of two labels that lie two messages apart makes a
            // selection across several lines.
            window.drag(window.text_bounds("(#1995)").center(), window.text_bounds("(#1997)").center());
            window.click_text("Say something");
            window.type("composing: ");
            // Comes last, so the composition is still open when the picture is taken, right behind
            // the typed text.
            window.compose("nihongo");
        },
}};

} // namespace
} // namespace gallery
