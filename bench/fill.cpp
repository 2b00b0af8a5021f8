// Processor time of joining a channel with 4,000 members against one with 800.
#include "bench/measure.h"
#include "core/session/testing/test_client.h"
#include "realm/realm.h"
#include "realm/sc2/portrayal.h"
#include "system/process.h"
#include "system/testing/results.h"
#include "system/testing/temporary_folder.h"

#include <algorithm>

namespace {

// With 800 and 4,000 members, a cost that grows in proportion gives a ratio of 5, and a quadratic
// one would approach 25.
constexpr std::size_t few = 800;
constexpr std::size_t many = 4000;
// 4,000 members make 62 full pages and a last one of 32; 800 make 12 full pages and a last one of
// 32.
constexpr std::size_t page_size = 64;
constexpr auto patience = 120s;

// The values travel between the processes as letters, counted from 'a' in this sequence.
enum class Order { PresenceFirst, PageByPage, PresenceBeforeTheLastPage, PresenceLast };

// `main` measures the orders listed here, so a new `Order` needs an entry to be measured.
constexpr std::pair<Order, char const*> orders[] = {
    {Order::PresenceFirst, "presence first"},
    {Order::PageByPage, "page by page"},
    {Order::PresenceBeforeTheLastPage, "presence before the last page"},
    {Order::PresenceLast, "presence last"},
};

// Sends the crowd in pages, as a joining client would receive a long roster, and varies when
// presence is told relative to them. An empty crowd gets no page, and therefore no end of the
// initial list.
void list_members(realm::Visitor& visitor, std::uint8_t index, std::span<realm::Person* const> crowd, Order order)
{
    auto const tell_presence = [&](std::span<realm::Person* const> people) {
        for (auto const* person : people)
            visitor.watch(*person);
    };
    if (order == Order::PresenceFirst)
        tell_presence(crowd);
    for (auto rest = crowd; !rest.empty();) {
        auto const people = rest.first(std::min(rest.size(), page_size));
        rest = rest.subspan(people.size());
        // `rest` has already moved past `people`, so it is empty exactly when `people` is the last
        // page. With 4,000 members, presence is told here after 3,968 of them have been listed, 32
        // before their membership is known.
        if (order == Order::PresenceBeforeTheLastPage && rest.empty())
            tell_presence(crowd);

        sc2::ChatMembership page{.channel_index = index};
        page.end_of_initial = rest.empty();
        for (auto const* person : people)
            page.changes.push_back({.kind = sc2::MembershipChangeKind::Join,
                                    .member_handle = person->id,
                                    .presence_id = person->id,
                                    .toon_name = person->toon_name()});
        visitor.tell(page);
        if (order == Order::PageByPage)
            tell_presence(people);
    }
    tell_presence(crowd);
}

/// Runs the realm in a process of its own, so that the measured time and memory are the client's alone. A channel
/// name such as "800a" consists of the number of members and a letter for the `Order`.
int play_the_realm(Path const& folder)
{
    auto const realm = must(realm::Realm::start(folder, realm::Residents::None));
    auto& world = realm->world();
    auto const crowd = world.stage()->populate(world.stage()->channel({}), many);
    // Capturing locals by reference works because this function stays in its long sleep below
    // while the realm serves the clients.
    world.intercept([&](realm::Visitor& visitor, realm::ChatRequest const& request) {
        auto const* join = std::get_if<realm::request::Join>(&request);
        if (!join)
            return realm::ChatWorld::Handling::AsUsual;
        auto const& name = join->key.get_if<sc2::ConversationKey::Private>()->name;
        auto& room = world.stage()->channel(join->key);
        room.members[visitor.person().id] = {&visitor.person(), 1};
        // Each page carries this index to say which channel it belongs to, so it has to be taken
        // before the members are listed.
        auto const index = visitor.take_index(room).value();
        world.stage()->confirm_seat(visitor, room, join->token);
        // `stoul` stops at the letter: "4000c" gives 4000 members and 'c' - 'a' = 2,
        // `PresenceBeforeTheLastPage`. The number must not exceed `many`, the size of the crowd.
        list_members(visitor, index, std::span(crowd).first(std::stoul(name)), Order(name.back() - 'a'));
        return realm::ChatWorld::Handling::Swallowed;
    });
    fmt::print("{}\n", realm->profile_file().string());
    // Output to a pipe is buffered, so without the flush the parent would wait in vain for the
    // path of the profile.
    std::fflush(stdout);
    std::this_thread::sleep_for(1h);
    return 0;
}

/// Processor time from the chat stage of the sign-in until the roster shows everybody's presence.
double seconds_to_fill(Path const& home, Path const& profile_file, std::size_t members, Order order)
{
    session::TestClient client({.home = home, .profile_file = profile_file});
    sc2::ConversationKey::Private const channel{fmt::format("{}{}", members, char('a' + int(order)))};
    client.send(session::SessionCommand::Connect{{.rejoin = {channel}}});
    // The sign-in stops at the web step until it is answered, so that event must be handled while
    // waiting for the chat stage.
    for (bool in_chat = false; !in_chat;) {
        auto event = client.next_event();
        if (auto* const web = event.get_if<session::ClientEvent::WebSignIn>())
            client.sign_in_on_the_web(std::move(web->request));
        auto const* const stage = event.get_if<session::ClientEvent::Stage>();
        in_chat = stage && stage->stage == session::ConnectionStage::Chat;
    }

    // Read only now, to leave the cost of connecting and signing in out of the result.
    auto const before = bench::process_seconds();
    // The size is compared first, which keeps `back()` from being called on a roster that is still
    // empty.
    client.await<sc2::chat::ChannelRoster>([&](auto const& roster) {
        return roster.members.size() == members && roster.members.back().presence != sc2::PresenceKind::Unknown;
    });
    // The difference is computed before `client` is destroyed, so shutting it down isn't counted.
    return bench::process_seconds() - before;
}

} // namespace

// With one argument, the program is the realm's process and the argument is its folder. Without,
// it starts itself again in that role and measures.
int main(int argc, char** argv)
{
    if (argc == 2)
        return play_the_realm(argv[1]);

    TemporaryFolder const folder;
    auto realm = must(Process::start(
        {.program = folders::executable(), .arguments = {folder / "realm"}, .output = Command::Output::Piped}));
    Path const profile_file = must(realm.read_line(patience));

    double worst = 0;
    for (auto const& [order, name] : orders) {
        auto const side = [&](std::size_t members) {
            // `members` is copied because the returned function outlives the call of `side`;
            // `order` can be a reference, as it lives through the whole round of the loop.
            return [&, members] { return 1e3 * seconds_to_fill(folder / "home", profile_file, members, order); };
        };
        auto const cost = bench::compare(side(many), side(few));
        fmt::print("{}: {:.1f} ms against {:.1f} ms\n", name, cost.ours.median(), cost.baseline.median());
        worst = std::max(worst, cost.ratio.median());
    }
    // The limit of 7 leaves some room above the proportional 5. The peak memory covers all the
    // runs together, since every client lives in this one process.
    return bench::Verdict()
        .at_most("4,000 members / 800 members, in the slowest order", worst, 7)
        .at_most("MiB at the peak", bench::mebibytes("VmHWM:"), 60)
        .conclude();
}
