#pragma once
#include "core/error.h"
#include "core/games/sc2/native/game_info.h"
#include "core/games/sc2/native/presence_view.h"
#include "system/environment.h"

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <vector>

namespace sc2 {

/// Other people's presence, as far as a session knows it. Several presence ids may belong to one person; one of them,
/// the identity, is the person's key. The cost of an update doesn't depend on the number of people.
class PresenceStore {
public:
    explicit PresenceStore(Environment environment) : environment_(std::move(environment)) {}
    PresenceStore() : PresenceStore(Environment::of_process()) {}

    void register_fields(PresenceFields const&);

    /// Returns the updated view of the person. A failed update changes nothing.
    CoreResult<PresenceView> apply_update(PresenceUpdate const&);

    PresenceView view_of(std::uint32_t presence_id) const;

    /// The identity to which a presence id belongs, if an update has contained that id.
    std::optional<std::uint32_t> identity_of(std::uint32_t presence_id) const;

    // These functions return a person's latest local presence id, by which the person is addressed.
    std::optional<std::uint32_t> latest_presence_id(std::uint32_t presence_id) const;
    std::optional<std::uint32_t> presence_id_for_primary(std::uint32_t account_id) const;
    std::optional<std::uint32_t> presence_id_for_pair(ProfileAddress const&) const;
    std::optional<std::uint32_t> presence_id_for_toon(ToonHandle const&) const;

    GameInfoCounts game_info_counts() const;

    /// The newest servers first.
    std::vector<GameInfo> advertised_games() const;
    std::optional<GameServer> most_reported_game() const;

    /// The lobby with that advert. If nobody advertises the lobby, the most reported server is assumed.
    std::optional<GameInfo> find_game(std::uint32_t advert) const;

private:
    using Identity = std::uint32_t;

    /// If several people have the same key, lookups return the one with the highest identity.
    template <typename Key>
    using Index = std::set<std::pair<Key, Identity>>;

    struct Person {
        presence::FieldValues fields;
        /// All presence ids of this person.
        std::vector<std::uint32_t> aliases;
        std::optional<std::uint32_t> presence_id;
        bool online = false;
        /// Set once the person has been seen running a program. From then on, the person is offline without one.
        bool program_seen = false;
        std::uint64_t updated_at = 0;
        /// The view whose keys are in the indexes for this person.
        PresenceView indexed;
    };

    Identity identity_for(PresenceUpdate const&) const;
    void adopt_alias(std::uint32_t presence_id, Identity);
    void merge_into(Identity loser, Identity winner);
    void reconcile(Identity);
    void reconcile_everybody();
    void add_to_indexes(Identity, Person&, PresenceView);
    void remove_from_indexes(Identity, Person&);
    std::vector<ByteView> game_info_fields() const;

    template <typename Key>
    std::optional<std::uint32_t> look_up(Index<Key> const&, Key const&) const;

    Environment environment_;
    presence::FieldSpecs field_specs_;
    /// Set by field announcements, which may change the meaning of fields that are already stored.
    bool specs_changed_ = false;
    std::map<Identity, Person> people_;
    std::map<std::uint32_t, Identity> aliases_;
    std::map<std::uint32_t, Identity> by_primary_;
    Index<ProfileAddress> by_pair_;
    Index<ToonHandle> by_toon_;
    std::uint64_t update_count_ = 0;
};

} // namespace sc2
