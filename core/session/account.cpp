#include "core/session/account.h"

#include "core/games/sc2/metadata/type.h"
#include "core/session/worker.h"
#include "core/trace.h"
#include "system/files.h"
#include "system/strings.h"

#include <algorithm>
#include <unordered_set>

namespace session {
namespace {

constexpr PerProduct<std::string_view> short_names{"StarCraft II", "StarCraft: Remastered", "Warcraft III"};

constexpr PerProduct<ServiceField> license_lists{service_field::starcraft2_licenses, service_field::remastered_licenses,
                                                 service_field::warcraft3_licenses};

bool is_listed(bgs::AccountLicense const& license, std::string_view list)
{
    return std::ranges::any_of(strings::split(list, ','), [&](std::string_view id) {
        return strings::parse_integer<std::uint32_t>(strings::trim_ascii(id)) == license.id;
    });
}

/// Assumed: `expires` counts microseconds since 1970, and 0 means never.
bool has_run_out(bgs::AccountLicense const& license, WallTime now)
{
    auto const expires = license.expires.value_or(0);
    return expires != 0 && std::cmp_less_equal(expires, now.time_since_epoch() / 1us);
}

void forget_wrong_account(Worker& worker)
{
    for (auto const& removed : {worker.credentials->remove(), delete_browsing_data(worker.setting.environment)})
        if (!removed)
            trace::line_fmt("the wrong account is still remembered: {}", removed.error().to_string());
}

} // namespace

CoreResult<> check_authoritative_account(Worker& worker, ConnectRequest const& request, std::uint64_t account_id,
                                         std::optional<std::string> const& battle_tag)
{
    if (request.authoritative_account_id.value_or(account_id) == account_id)
        return {};
    forget_wrong_account(worker);
    return fail(CoreError::Authentication, "{} authenticated {} ({}), but Ombrivantel is signed in as {} ({})",
                short_names[index_of(worker.product)], battle_tag.value_or("an unknown account"), account_id,
                request.authoritative_battle_tag.value_or("the authoritative account"),
                *request.authoritative_account_id);
}

void keep_credential(Worker& worker, SecretBytes const& credential)
{
    auto const kept = worker.credentials->store(credential);
    if (kept)
        return;
    trace::line_fmt("could not keep the credential: {}", kept.error().to_string());
    // The credential that is still stored may belong to another account.
    (void)worker.credentials->remove();
}

CoreResult<> delete_browsing_data(Environment const& environment)
{
    auto const folder = folders::browsing_data(environment);
    if (auto const removed = folder ? files::remove_folder(*folder) : Result<>(); !removed)
        return fail(CoreError::Authentication, "Battle.net session reset failed: {}", removed.error().text);
    return {};
}

std::vector<std::string> owned_games_now(bgs::AccountSummary const& account, ServiceProfile const& profile,
                                         WallTime now)
{
    std::vector<std::string> codes;
    std::unordered_set<std::string> known;
    auto const add = [&](std::string_view code) {
        if (known.emplace(code).second)
            codes.emplace_back(code);
    };
    for (auto const& game : account.programs)
        add(sc2::fourcc_text(game.program));
    for (auto const product : all_products) {
        auto const list = profile.text_or_empty(license_lists[index_of(product)]);
        for (auto const& license : account.licenses)
            if (is_listed(license, list) && !has_run_out(license, now))
                add(program_code(product));
    }
    return codes;
}

void trace_account_state(bgs::AccountSummary const& account)
{
    for (auto const& game : account.programs)
        trace::line_fmt("account product record: {} ({}){}{}", sc2::fourcc_text(game.program),
                        game.name.value_or("unnamed"), game.is_trial ? " trial" : "",
                        game.game_account_count ? fmt::format(" · {} account(s)", game.game_account_count) : "");
    if (account.programs.empty())
        trace::line("account state named no product records");

    std::vector<std::string> ids;
    for (auto const& license : account.licenses)
        ids.push_back(std::to_string(license.id));
    trace::line_fmt("account license ids: [{}]", strings::join(ids, ", "));
}

} // namespace session
