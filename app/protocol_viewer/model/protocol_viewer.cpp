/*
 * Joins the capture store, the record list, the field tree and the searches of one window. New
 * records come in through refresh(): read_news() fetches them, the list takes them, and the tree
 * opens whichever record is then selected. Choosing a record also goes from list to tree, and
 * choosing a field scrolls the bits and bytes to it. Samples may fill the list until live_ is set,
 * and they don't come back afterwards.
 */
#include "app/protocol_viewer/model/protocol_viewer.h"

#include "core/inspect/inspect.h"
#include "toolkit/application.h"

namespace app::protocol_viewer {
namespace {

std::optional<Step> step_of(std::string_view key)
{
    constexpr std::pair<std::string_view, Step> steps[] = {
        {"up", Step::Up}, {"down", Step::Down}, {"home", Step::First}, {"end", Step::Last}};
    for (auto const& [name, step] : steps)
        if (name == key)
            return step;
    return std::nullopt;
}

} // namespace

ProtocolViewer::ProtocolViewer(inspect::CaptureStore& store)
    : store_(store), account_(store.account()), paused_(store.paused())
{
    for (auto const pane : {Pane::Records, Pane::Fields})
        focus.search(pane).changed = [this, pane] { apply_search(pane); };

    // The account was noted before any record is read, so a change in between is found by the next
    // refresh().
    auto captured = read_news();
    live_ = !captured.empty();
    records.open_with(live_ ? std::move(captured) : inspect::sample_records());
    tree.open(records.selected());
}

std::vector<inspect::InspectedRecord> ProtocolViewer::read_news()
{
    // The mark is taken before the records are read. In the other order, a record captured between
    // the calls would be skipped for good.
    auto const examined_before = std::exchange(last_examined_, store_.newest_sequence());
    auto news = inspect::inspected_records_since(examined_before, store_);
    // More records may have been captured between the two calls.
    if (!news.empty())
        last_examined_ = std::max(last_examined_, std::optional(news.back().captured.sequence));
    return news;
}

bool ProtocolViewer::refresh()
{
    // This comes before the pause check, so that a paused viewer gives up the old account's
    // records too.
    bool const emptied = forget_account_that_left();
    if (paused_)
        return emptied;
    auto arrived = read_news();
    if (arrived.empty())
        return emptied;
    // The samples go first. With the list empty, append() selects the newest record even if the
    // user had chosen a sample.
    if (!std::exchange(live_, true))
        records.clear();
    records.append(std::move(arrived));
    tree.open(records.selected());
    return true;
}

/// After a change of account, clears the records and the searches, since both may contain the old account's data.
/// Returns whether the account has changed.
bool ProtocolViewer::forget_account_that_left()
{
    auto const account = store_.account();
    if (std::exchange(account_, account) == account)
        return false;
    empty_list();
    for (auto const pane : {Pane::Records, Pane::Fields}) {
        focus.search(pane).reset();
        apply_search(pane);
    }
    return true;
}

void ProtocolViewer::toggle_pause()
{
    paused_ = !paused_;
    store_.set_paused(paused_);
    // After a pause, this fetches what was captured before it but not yet read.
    refresh();
}

void ProtocolViewer::clear_records()
{
    store_.clear();
    empty_list();
}

void ProtocolViewer::empty_list()
{
    // Any samples are gone now, so the next refresh() has none to clear.
    live_ = true;
    records.clear();
    tree.open(nullptr);
}

void ProtocolViewer::select_record(std::size_t index)
{
    records.select(index);
    tree.open(records.selected());
    // open() keeps the field index, which refresh() relies on, but a record that the user chooses
    // starts at its first field and at the top.
    tree.select(0);
    for (auto const& scroll : {tree.rows.scroll, bit_scroll, byte_scroll})
        scroll->set_y(0);
}

void ProtocolViewer::select_field(std::size_t index)
{
    tree.select(index);
    reveal_selected_bits();
}

void ProtocolViewer::toggle_field(std::size_t index)
{
    tree.toggle(index, toolkit::now());
    reveal_selected_bits();
}

// The list of bits doesn't scroll, so that the clicked bit stays under the pointer.
void ProtocolViewer::select_field_at_bit(std::uint64_t bit)
{
    if (auto const field = tree.cover().field_at(bit)) {
        tree.select(*field);
        // Reveals the clicked bit alone and not the whole field, which may be far longer.
        byte_grid().reveal({bit, bit + 1}, *byte_scroll);
    }
}

void ProtocolViewer::reveal_selected_bits()
{
    bit_grid().reveal(tree.selected_bits(), *bit_scroll);
    byte_grid().reveal(tree.selected_bits(), *byte_scroll);
}

bool ProtocolViewer::navigate(Pane pane, std::string_view key)
{
    if (pane == Pane::Records)
        return navigate_records(key);
    bool const acted = navigate_fields(key);
    if (acted)
        reveal_selected_bits();
    return acted;
}

bool ProtocolViewer::navigate_records(std::string_view key)
{
    auto const step = step_of(key);
    // A key that isn't a step leaves the index empty, so the selection stays and the caller learns
    // that the key is unused.
    auto const index = step ? records.rows.take(*step, records.selected_index()) : std::nullopt;
    if (index)
        select_record(*index);
    return index.has_value();
}

bool ProtocolViewer::navigate_fields(std::string_view key)
{
    if (auto const step = step_of(key))
        return tree.move_selection(*step);
    // Folds have no effect during a search, and Left and Right move the caret in the search box.
    if (tree.is_filtered())
        return false;
    if (key == "left")
        return tree.collapse_or_parent(toolkit::now());
    return key == "right" && tree.expand_or_first_child(toolkit::now());
}

void ProtocolViewer::clear_search(Pane pane)
{
    focus.search(pane).clear();
    apply_search(pane);
}

void ProtocolViewer::apply_search(Pane pane)
{
    auto const& text = focus.search(pane).text();
    if (pane == Pane::Records)
        records.set_filter(text, toolkit::now());
    else
        tree.set_filter(text, toolkit::now());
}

} // namespace app::protocol_viewer
