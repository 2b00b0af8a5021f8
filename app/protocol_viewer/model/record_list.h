#pragma once

#include "app/protocol_viewer/model/shown_rows.h"
#include "core/inspect/inspected.h"

#include <deque>
#include <set>

namespace app::protocol_viewer {

struct ServiceCount {
    std::string label;
    std::size_t count = 0;

    bool operator==(ServiceCount const&) const = default;
};

std::string_view direction_word(inspect::Direction);

/// The records that one viewer holds, oldest first: which of them pass its filters, and which one is selected.
class RecordList {
public:
    std::size_t size() const { return records_.size(); }
    /// The record without its decoded fields.
    inspect::InspectedRecord const& operator[](std::size_t index) const { return records_[index].record; }
    /// The selected record with its decoded fields, which are kept only while the returned pointer exists. Null if the
    /// list is empty. The filters may hide this record.
    std::shared_ptr<inspect::InspectedRecord const> selected();
    std::size_t selected_index() const { return selected_record_; }
    /// The services of all records, hidden ones too, the most frequent first. A picked service is always listed.
    std::vector<ServiceCount> const& services() const { return services_; }
    bool is_picked(std::string const& service) const { return selected_services_.contains(service); }

    /// Fills the list of a new viewer, and selects the first record.
    void open_with(std::vector<inspect::InspectedRecord>);
    /// Drops the oldest records if there are more than the store would keep. Then selects the newest record. But if the
    /// user has selected an older one or set a filter, the selection stays for as long as its record is in the list.
    void append(std::vector<inspect::InspectedRecord>);
    void clear();

    void select(std::size_t index);
    void set_filter(std::string_view, Instant now);
    void toggle_service(std::string const& label, Instant now);

    ShownRows rows;

private:
    struct Entry {
        inspect::InspectedRecord record;
        std::string searched_text;
        std::weak_ptr<inspect::InspectedRecord const> opened;
    };

    bool is_narrowed() const { return !query_.empty() || !selected_services_.empty(); }
    std::vector<ui::RowId> filtered_records() const;
    void count_services();
    void take_stock();

    std::deque<Entry> records_;
    std::vector<ServiceCount> services_;
    std::size_t selected_record_ = 0;
    bool follow_latest_ = true;
    std::string query_; ///< in lower case
    std::set<std::string> selected_services_;
};

} // namespace app::protocol_viewer
