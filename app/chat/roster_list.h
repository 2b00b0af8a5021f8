#pragma once

#include "app/chat/inputs.h"
#include "app/chat/roster.h"
#include "app/chat/typing.h"
#include "ui/foundation/scrollbar.h"
#include "ui/patterns/changing_list.h"

namespace app {

/// The scrolling list of a roster, with its pointer and wheel listeners.
template <class Person>
struct RosterList {
    using Row = typename Roster<Person>::Row;

    /// The space below each row.
    static constexpr float gap = 1;

    toolkit::Id id;
    /// Returns the roster in view, or null without a channel. Listeners call this too, since the roster may have moved
    /// or been removed since the frame was built.
    toolkit::Fn<Roster<Person>*()> shown;
    OmbrivantelView* view = nullptr;
    float row_height = 0;
    toolkit::Fn<toolkit::Element(RosterHeading)> heading;
    /// `on_click` is empty for a person whose row is leaving the list.
    toolkit::Fn<toolkit::Element(Person const&, bool selected, toolkit::Listener on_click)> person;

    /// Returns an element that covers its parent.
    toolkit::Element render(Instant now) const
    {
        using toolkit::Event;
        auto const* const roster = shown();
        auto const scroll = roster ? roster->scroll : toolkit::new_scroll();
        auto const list = roster ? rows_of(roster, now) : toolkit::div();
        return ui::attach_scrollbar(list.id("roster-users").cover(), scroll,
                                    ui::ScrollbarStyle::for_product(view->active_product))
            .id(id)
            .capture(Event::Click, changing([](auto& clicked) { clicked.selection.reset(); }))
            .on(Event::Wheel, changing([](auto& scrolled) { scrolled.transition.reset(); }));
    }

    /// A row that takes no input.
    toolkit::Element still(Roster<Person> const& roster, Row const& row) const
    {
        auto const* const someone = std::get_if<Person>(&row);
        return someone ? person(*someone, roster.is_selected(*someone), {}) : heading(std::get<RosterHeading>(row));
    }

private:
    toolkit::Listener changing(auto change) const
    {
        return [shown = shown, change] {
            if (auto* const roster = shown())
                change(*roster);
        };
    }

    toolkit::Element live(Roster<Person> const& roster, Row const& row) const
    {
        auto const* const someone = std::get_if<Person>(&row);
        if (!someone)
            return still(roster, row);
        auto const select = changing([id = someone->member_id](auto& clicked) { clicked.selection = id; });
        return person(*someone, roster.is_selected(*someone), select).on(toolkit::Event::Press, [view = view] {
            // A line that the user has begun stays in the composer.
            if (view->active_surface().inputs(*view).composer->text().empty())
                pause_composer(*view);
        });
    }

    toolkit::Element rows_of(Roster<Person> const* roster, Instant now) const
    {
        auto const* const self = toolkit::frame_new<RosterList>(*this);
        ui::ChangingList list{
            .scroll = roster->scroll,
            .count = roster->rows.size(),
            .row_height = row_height,
            .gap = gap,
            .id = [roster](std::size_t index) { return roster->id_of(roster->rows[index]); },
            .row = [self, roster](std::size_t index) { return self->live(*roster, roster->rows[index]); },
            .order = ui::KeptOrder(id, {roster->filter, reinterpret_cast<std::uintptr_t>(roster->scroll.get())}),
        };
        auto const& transition = roster->transition;
        if (!transition)
            return list.render();
        list.leaving_row = [self, roster](std::size_t index) {
            return self->still(*roster, roster->transition->previous[index]);
        };
        return list.render(transition->rows, transition->started, now);
    }
};

} // namespace app
