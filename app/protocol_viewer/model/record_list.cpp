/*
 * Holds a viewer's records, each with a lower-case text to search, and derives the shown rows and
 * the service counts from them. A change to the records goes through take_stock(), which rebuilds
 * both, while a change to a filter lets the rows slide. Row ids are indices into records_, so when
 * old records are dropped, the rows and the selection have to be worked out again.
 */
#include "app/protocol_viewer/model/record_list.h"

#include "core/inspect/inspect.h"
#include "system/unicode.h"

#include <fmt/core.h>

#include <algorithm>
#include <map>

namespace app::protocol_viewer {
namespace {

using inspect::InspectedRecord;

/// The line breaks keep a search, which is one line, from matching across two of these texts.
std::string searched_text(InspectedRecord const& record)
{
    return unicode::to_lower(fmt::format("{}\n{}\n{}\n{}", record.service, record.summary, record.message_name,
                                         direction_word(record.direction)));
}

} // namespace

std::string_view direction_word(inspect::Direction direction)
{
    return direction == inspect::Direction::Outgoing ? "outgoing" : "incoming";
}

std::shared_ptr<InspectedRecord const> RecordList::selected()
{
    if (records_.empty())
        return nullptr;
    auto& entry = records_[selected_record_];
    auto record = entry.opened.lock();
    // The entry holds only a weak pointer, so the callers' copies keep the decoded fields alive.
    // While one exists, it is shared and nothing is decoded again.
    if (!record)
        entry.opened = record = std::make_shared<InspectedRecord const>(inspect::opened(entry.record));
    return record;
}

void RecordList::open_with(std::vector<InspectedRecord> records)
{
    append(std::move(records));
    selected_record_ = 0;
}

void RecordList::append(std::vector<InspectedRecord> arrived)
{
    if (arrived.empty())
        return;
    // This is worked out before the new records go in, as an empty list has no selection to hold.
    bool const holds_selection = (!follow_latest_ || is_narrowed()) && !records_.empty();
    for (auto& record : arrived) {
        auto text = searched_text(record);
        records_.push_back({std::move(record), std::move(text), {}});
    }
    auto const surplus = inspect::CaptureStore::surplus(
        records_, [](Entry const& entry) -> auto const& { return entry.record.captured; });
    records_.erase(records_.begin(), records_.begin() + static_cast<std::ptrdiff_t>(surplus));
    // With record 3 selected and 3 dropped, the same record is now 0. If one more goes, the
    // selection moves to the newest.
    selected_record_ = holds_selection && selected_record_ >= surplus ? selected_record_ - surplus : size() - 1;
    take_stock();
}

void RecordList::clear()
{
    records_.clear();
    selected_record_ = 0;
    take_stock();
}

void RecordList::select(std::size_t index)
{
    selected_record_ = index;
    // While a filter is set, even choosing the newest record doesn't turn following on.
    follow_latest_ = index + 1 == size() && !is_narrowed();
}

void RecordList::set_filter(std::string_view text, Instant now)
{
    query_ = unicode::to_lower(text);
    rows.slide_to(filtered_records(), now);
}

void RecordList::toggle_service(std::string const& label, Instant now)
{
    if (!selected_services_.erase(label))
        selected_services_.insert(label);
    // A service without records is listed only while it is picked, so the counts change here too.
    count_services();
    rows.slide_to(filtered_records(), now);
}

std::vector<ui::RowId> RecordList::filtered_records() const
{
    std::vector<ui::RowId> passing;
    for (std::size_t index = 0; index < size(); ++index) {
        auto const& [record, text, opened] = records_[index];
        if ((selected_services_.empty() || is_picked(record.service)) && text.find(query_) != text.npos)
            passing.push_back(index);
    }
    return passing;
}

void RecordList::count_services()
{
    // The map sorts by label, and the stable sort below keeps that order among equal counts.
    std::map<std::string_view, std::size_t> counts;
    for (auto const& label : selected_services_)
        counts[label] = 0;
    for (auto const& entry : records_)
        ++counts[entry.record.service];
    services_.clear();
    for (auto const& [label, count] : counts)
        services_.push_back({std::string(label), count});
    std::ranges::stable_sort(services_, std::greater(), &ServiceCount::count);
}

void RecordList::take_stock()
{
    count_services();
    rows.replace(filtered_records());
}

} // namespace app::protocol_viewer
