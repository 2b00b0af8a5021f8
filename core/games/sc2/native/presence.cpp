/*
 * Maintains the known people from field announcements and presence updates, and answers lookups
 * about them. An update is first matched to an identity and split into fields by the announced
 * sizes; only then are aliases, fields and online state changed, and the person is indexed again.
 * `aliases_` leads from any presence id to the key in `people_`, and each person remembers the
 * view under which it was indexed. Fields must be announced before an update uses them, or they
 * are left out. The game queries work from the stored game info fields of everybody.
 */
#include "core/games/sc2/native/presence.h"

#include "system/strings.h"
#include "system/trace.h"

#include <algorithm>
#include <limits>

namespace sc2 {
namespace {

// `bytes` points into the update's payload and must not outlive it.
struct SplitField {
    std::uint32_t handle;
    ByteView bytes;
};

/// Stops at the first field that was never announced: its size is unknown, so later fields can't be found.
CoreResult<std::vector<SplitField>> split_fields(PresenceUpdate const& update, presence::FieldSpecs const& specs)
{
    ByteView const data = update.field_data;
    auto const& sizes = update.variable_sizes;
    std::vector<SplitField> fields;
    std::size_t offset = 0;
    std::size_t sizes_used = 0;

    for (auto const handle : update.handles) {
        auto const spec = specs.find(handle);
        // Returns the fields found so far as a success. The coverage check at the end is skipped,
        // since the rest can't be measured.
        if (spec == specs.end())
            return fields;
        auto const fixed_size = spec->second.fixed_size;
        if (!fixed_size && sizes_used == sizes.size())
            return fail(CoreError::Native, "presence update omits a variable field size");
        // Only fields without a fixed size use up an announced one, in order. With a 4-byte field,
        // two variable ones and sizes {3, 5}, the fields start at 0, 4 and 7 and end at 12.
        std::size_t const size = fixed_size ? *fixed_size : sizes[sizes_used++];
        // `offset` never exceeds the data size, so this subtraction can't wrap, whereas `offset +
        // size` might.
        if (size > data.size() - offset)
            return fail(CoreError::Native,
                        "presence update field data is shorter than announced: data_bytes={}, offset={}, "
                        "field_handle={}, field_size={}, handles={}, variable_sizes={}",
                        data.size(), offset, handle, size, update.handles.size(), sizes.size());
        fields.push_back({handle, data.subspan(offset, size)});
        offset += size;
    }

    if (offset != data.size() || sizes_used != sizes.size())
        return fail(CoreError::Native,
                    "presence update field sizes do not cover the payload: data_bytes={}, consumed_bytes={}, "
                    "variable_sizes={}, consumed_variable_sizes={}",
                    data.size(), offset, sizes.size(), sizes_used);
    return fields;
}

// Text for the trace. The same bytes may be readable at several alignments; then only the adverts
// are listed.
std::string game_info_summary(ByteView field)
{
    auto const readings = presence::game_info_candidates(field);
    if (readings.empty())
        return "not joinable";
    if (readings.size() == 1)
        return fmt::format("label={} epoch={} advert={}", readings[0].label, readings[0].epoch, readings[0].advert);

    std::vector<std::string> adverts;
    for (auto const& reading : readings)
        adverts.push_back(std::to_string(reading.advert));
    return fmt::format("{} alignments, adverts [{}]", readings.size(), strings::join(adverts, ", "));
}

// Returns a copy, so the result stays valid when the map changes afterwards, as it does in
// `reconcile`.
template <typename Map>
std::optional<typename Map::mapped_type> value_at(Map const& map, typename Map::key_type key)
{
    auto const found = map.find(key);
    return found == map.end() ? std::nullopt : std::optional(found->second);
}

} // namespace

void PresenceStore::register_fields(PresenceFields const& announcement)
{
    for (auto const& field : announcement.entries)
        field_specs_[field.handle] = field;
    // The indexes still hold keys derived from the old specs. They are rebuilt at the next update,
    // once for any number of announcements.
    specs_changed_ = true;
}

CoreResult<PresenceView> PresenceStore::apply_update(PresenceUpdate const& update)
{
    auto const identity = identity_for(update);
    if (identity == 0)
        return fail(CoreError::Native, "presence update has no identity");
    // The last step that can return an error. It must stay ahead of all changes to keep a failed
    // update without effect.
    auto const fields = TRY(split_fields(update, field_specs_));

    // Creates a new person if needed, which `adopt_alias` relies on. The reference survives the
    // merges below, because they remove other people and map nodes don't move.
    auto& person = people_[identity];
    adopt_alias(update.local_presence_id, identity);
    adopt_alias(update.master_presence_id, identity);
    if (update.local_presence_id != 0)
        person.presence_id = update.local_presence_id;
    person.updated_at = ++update_count_;

    // Clearing comes before writing, so a handle that is both cleared and sent ends up with the
    // new value.
    for (auto const handle : update.cleared_handles)
        person.fields.erase(handle);
    for (auto const& [handle, bytes] : fields) {
        if (handle == presence_field::game_info && environment_.has("OMBRIVANTEL_PRESENCE_TRACE"))
            trace_to_console(fmt::format("presence {} game info {} bytes {} -> {}", identity, bytes.size(),
                                         to_hex(bytes), game_info_summary(bytes)));
        person.fields[handle] = {to_bytes(bytes), update_count_};
    }

    // Judges the stored fields after this update, so a program reported earlier still counts if
    // the update doesn't mention it.
    bool const runs_program =
        person.fields.contains(presence_field::program) || person.fields.contains(presence_field::second_program);
    person.online = update.online && (runs_program || !person.program_seen);
    person.program_seen |= runs_program;

    if (std::exchange(specs_changed_, false))
        reconcile_everybody();
    else
        reconcile(identity);
    // `reconcile` may have merged this person into another, so `person` must not be used any more.
    // The lookup through `aliases_` finds the survivor.
    return view_of(identity);
}

// The master id takes precedence. With master 7 and local 9 both unknown, the identity is 7. If
// only 9 is known, as part of person 4, it is 4, and 7 becomes another alias of 4.
PresenceStore::Identity PresenceStore::identity_for(PresenceUpdate const& update) const
{
    for (auto const id : {update.master_presence_id, update.local_presence_id}) {
        if (auto const known = identity_of(id))
            return *known;
    }
    return update.master_presence_id != 0 ? update.master_presence_id : update.local_presence_id;
}

void PresenceStore::adopt_alias(std::uint32_t presence_id, Identity identity)
{
    if (presence_id == 0)
        return;
    auto const [alias, is_new] = aliases_.emplace(presence_id, identity);
    if (is_new) {
        people_.at(identity).aliases.push_back(presence_id);
    } else if (alias->second != identity) {
        // The id now belongs to another person, who gets the former person's fields. Those count as the oldest ones.
        auto& former = people_.at(alias->second);
        // Otherwise the merge would pass this flag on, and the new person could count as offline
        // without ever having run a program.
        former.program_seen = false;
        for (auto& [handle, value] : former.fields)
            value.written_at = 0;
        merge_into(alias->second, identity);
    }
}

/// Merges the loser into the winner. If both have a value for a field, the winner's value is kept.
void PresenceStore::merge_into(Identity loser, Identity winner)
{
    // Takes the loser out of `people_` altogether. The two identities must differ, or the winner
    // would no longer be found below.
    auto lost = std::move(people_.extract(loser).mapped());
    remove_from_indexes(loser, lost);

    auto& person = people_.at(winner);
    person.fields.merge(lost.fields);
    person.program_seen |= lost.program_seen;
    if (!person.presence_id)
        person.presence_id = lost.presence_id;
    // The loser's own identity is among its aliases, so callers that still hold the old number
    // reach the winner.
    for (auto const alias : lost.aliases) {
        aliases_[alias] = winner;
        person.aliases.push_back(alias);
    }
}

/// Adds a person to the indexes. Two people with the same account are merged into the one updated last. The loop ends
/// because every merge removes a person.
void PresenceStore::reconcile(Identity identity)
{
    for (;;) {
        auto& person = people_.at(identity);
        // Must precede the search for a rival, or the person would find its own entry and be
        // merged with itself.
        remove_from_indexes(identity, person);
        if (!person.presence_id)
            return;

        auto view = view_of(identity);
        auto const rival = view.primary_id ? value_at(by_primary_, *view.primary_id) : std::nullopt;
        if (!rival)
            return add_to_indexes(identity, person, std::move(view));

        // If person 4 was last updated at 10 and rival 6 at 12, 4 is the loser and the loop goes
        // on with 6. On equal counts the current person wins. The next round indexes the winner
        // with its merged fields.
        auto const loser = people_.at(*rival).updated_at > person.updated_at ? std::exchange(identity, *rival) : *rival;
        merge_into(loser, identity);
    }
}

// Removes all entries first, so that no key from the old specs can cause a merge. The identities
// are collected because `reconcile` erases people, which would disturb the iteration.
void PresenceStore::reconcile_everybody()
{
    std::vector<Identity> identities;
    for (auto& [identity, person] : people_) {
        remove_from_indexes(identity, person);
        identities.push_back(identity);
    }
    for (auto const identity : identities)
        reconcile(aliases_.at(identity));
}

void PresenceStore::add_to_indexes(Identity identity, Person& person, PresenceView view)
{
    if (view.primary_id)
        by_primary_.emplace(*view.primary_id, identity);
    if (view.id_pair)
        by_pair_.emplace(*view.id_pair, identity);
    if (view.toon)
        by_toon_.emplace(*view.toon, identity);
    person.indexed = std::move(view);
}

void PresenceStore::remove_from_indexes(Identity identity, Person& person)
{
    // Uses the view saved at indexing, since the current fields may give other keys. Resetting it
    // makes a repeated call do nothing.
    auto const view = std::exchange(person.indexed, {});
    if (view.primary_id)
        by_primary_.erase(*view.primary_id);
    if (view.id_pair)
        by_pair_.erase({*view.id_pair, identity});
    if (view.toon)
        by_toon_.erase({*view.toon, identity});
}

PresenceView PresenceStore::view_of(std::uint32_t presence_id) const
{
    auto const identity = identity_of(presence_id);
    if (!identity)
        return {};
    auto const& person = people_.at(*identity);
    return presence::view_of_fields(person.fields, field_specs_, person.online);
}

std::optional<std::uint32_t> PresenceStore::identity_of(std::uint32_t presence_id) const
{
    return value_at(aliases_, presence_id);
}

// Can be empty for a known person too, if no update has carried a local id.
std::optional<std::uint32_t> PresenceStore::latest_presence_id(std::uint32_t presence_id) const
{
    auto const identity = identity_of(presence_id);
    return identity ? people_.at(*identity).presence_id : std::nullopt;
}

std::optional<std::uint32_t> PresenceStore::presence_id_for_primary(std::uint32_t account_id) const
{
    auto const identity = value_at(by_primary_, account_id);
    return identity ? people_.at(*identity).presence_id : std::nullopt;
}

template <typename Key>
std::optional<std::uint32_t> PresenceStore::look_up(Index<Key> const& index, Key const& key) const
{
    // Lands just behind the last entry with this key, so one step back gives the highest identity:
    // 8 for entries with 3 and 8. The check for `begin` also covers an empty index.
    auto entry = index.upper_bound({key, std::numeric_limits<Identity>::max()});
    if (entry == index.begin() || (--entry)->first != key)
        return std::nullopt;
    return people_.at(entry->second).presence_id;
}

std::optional<std::uint32_t> PresenceStore::presence_id_for_pair(ProfileAddress const& profile) const
{
    return look_up(by_pair_, profile);
}

std::optional<std::uint32_t> PresenceStore::presence_id_for_toon(ToonHandle const& toon) const
{
    return look_up(by_toon_, toon);
}

// The views point into the stored people and are valid only until the next change.
std::vector<ByteView> PresenceStore::game_info_fields() const
{
    std::vector<ByteView> fields;
    for (auto const& [identity, person] : people_) {
        if (auto const field = person.fields.find(presence_field::game_info); field != person.fields.end())
            fields.push_back(field->second.bytes);
    }
    return fields;
}

GameInfoCounts PresenceStore::game_info_counts() const
{
    GameInfoCounts counts;
    for (auto const field : game_info_fields()) {
        // Ambiguous fields aren't counted, so the counts rest on servers that were read in just
        // one way.
        if (auto const readings = presence::game_info_candidates(field); readings.size() == 1)
            ++counts[readings.front().server()];
    }
    return counts;
}

std::vector<GameInfo> PresenceStore::advertised_games() const
{
    auto const counts = game_info_counts();
    std::vector<GameInfo> games;
    for (auto const field : game_info_fields()) {
        if (auto const game = presence::resolve_game_info(field, counts))
            games.push_back(*game);
    }
    // Newest epoch first; games of the same epoch stay in order of identity.
    std::ranges::stable_sort(games, std::greater(), &GameInfo::epoch);
    games.erase(std::unique(games.begin(), games.end()), games.end());
    return games;
}

std::optional<GameServer> PresenceStore::most_reported_game() const
{
    auto const counts = game_info_counts();
    if (counts.empty())
        return std::nullopt;
    // Compares the count first and the server second, so a tie always has the same winner.
    auto const count_then_server = [](auto const& entry) { return std::pair(entry.second, entry.first); };
    return std::ranges::max_element(counts, {}, count_then_server)->first;
}

std::optional<GameInfo> PresenceStore::find_game(std::uint32_t advert) const
{
    auto const games = advertised_games();
    // The list is sorted, so if several servers advertise this number, the one with the highest
    // epoch is found.
    if (auto const game = std::ranges::find(games, advert, &GameInfo::advert); game != games.end())
        return *game;
    if (auto const server = most_reported_game())
        return GameInfo{server->label, server->epoch, advert};
    return std::nullopt;
}

} // namespace sc2
