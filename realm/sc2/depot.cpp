/*
 * Keeps XML catalogs in memory and makes them available by content hash. The constructor builds
 * the error and channel catalogs from the directory's tables. `announce` gives clients a handle
 * that ends in the document's SHA-256, and `answer` serves the document whose hash is in the
 * requested path. Both hash the current text, so they agree without a stored index, and the mutex
 * guards the map between threads.
 */
#include "realm/sc2/depot.h"

#include "realm/sc2/directory.h"
#include "system/crypto.h"
#include "system/service_profile.h"

#include <algorithm>

namespace realm {
namespace {

constexpr std::string_view region = "us";
constexpr std::string_view depot_suffix = ".depot.localhost";
constexpr std::string_view storage_suffix = ".storage.localhost";

/// A content handle begins with the usage and the region.
constexpr std::string_view handle_start{"xml\0\0\0US", 8};

// The same for every catalog, even a replaced one, so only the hash shows that a document has
// changed.
constexpr std::int32_t publication_time = 1'700'000'000;

// Entries are inserted as they are, so their texts must already be valid XML.
std::string document_of(std::string const& entries)
{
    return "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<Locale>\n" + entries + "</Locale>\n";
}

std::string error_document()
{
    std::string entries;
    for (auto const& [code, text] : error_texts())
        entries += fmt::format("  <e id=\"{}\">{}</e>\n", code, text);
    return document_of(entries);
}

std::string channel_document()
{
    std::string entries;
    // `fmt` leaves `%d` alone, so clients receive it literally, as in "General %d" for id 1028.
    for (auto const& channel : public_channels())
        entries += fmt::format("  <e id=\"{}\">{} %d</e>\n", channel.id, channel.name);
    return document_of(entries);
}

auto hash_of(std::string const& document)
{
    return crypto::sha256({as_bytes(document)});
}

} // namespace

Depot::Depot() : documents_{{error_catalog, error_document()}, {channel_catalog, channel_document()}} {}

std::vector<std::string> Depot::host_names()
{
    return {fmt::format("{}{}", region, depot_suffix), fmt::format("{}{}", region, storage_suffix)};
}

void Depot::describe(ServiceProfile& profile, std::uint16_t https_port)
{
    // The suffixes leave out the region, which clients must put in front to reach a name from
    // `host_names`, such as "us.depot.localhost".
    profile.set(service_field::depot_host_suffix, fmt::format("{}:{}", depot_suffix, https_port));
    profile.set(service_field::depot_storage_host_suffix, fmt::format("{}:{}", storage_suffix, https_port));
}

void Depot::publish(std::uint32_t item, std::string document)
{
    std::scoped_lock const lock(mutex_);
    // A new text has a new hash, so a path announced for the old text now gets a 404. An unknown
    // item is added.
    documents_[item] = std::move(document);
}

std::vector<sc2::CacheStreamItem> Depot::announce(std::uint32_t item) const
{
    std::scoped_lock const lock(mutex_);
    auto const document = documents_.find(item);
    if (document == documents_.end())
        return {};
    sc2::CacheStreamItem announced{publication_time};
    // Copies the 8 leading bytes, zeros included, and returns the position where the 32 bytes of
    // the hash follow. The handle needs room for all 40.
    auto const after_start = std::ranges::copy(handle_start, announced.content_handle.begin()).out;
    std::ranges::copy(hash_of(document->second), after_start);
    return {announced};
}

http::Response Depot::answer(http::Incoming const& request) const
{
    std::scoped_lock const lock(mutex_);
    for (auto const& [item, document] : documents_) {
        // Only the end of the path counts, so the host and any leading folders don't matter.
        if (request.target.ends_with("/" + to_hex(hash_of(document)) + ".xml"))
            return {.headers = {{"Content-Type", "application/xml"}}, .body = to_bytes(document)};
    }
    return {.status = 404};
}

} // namespace realm
