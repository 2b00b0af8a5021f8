#include "updater/records.h"

#include "system/files.h"
#include "system/unicode.h"

namespace updater {
namespace {

void append_value(std::string& json, std::string const* text)
{
    strict_json::append_text(json, *text);
}

void append_value(std::string& json, std::optional<std::string> const* text)
{
    if (*text)
        append_value(json, &**text);
    else
        json += "null";
}

void append_value(std::string& json, std::unsigned_integral auto const* number)
{
    json += std::to_string(*number);
}

void append_value(std::string& json, strict_json::Record const& record)
{
    json += '{';
    for (auto const& member : record.members) {
        if (&member != &record.members.front())
            json += ',';
        strict_json::append_text(json, member.name);
        json += ':';
        std::visit([&json](auto const& value) { append_value(json, value); }, member.into);
    }
    json += '}';
}

} // namespace

UpdateResult<> read_record(Path const& file, strict_json::Record const& record)
{
    auto const json = TRY(at(file, files::read_text(file)));
    if (auto const read = strict_json::read(json, record); !read)
        return refuse(UpdateError::Serialization, read.error().text);
    return {};
}

UpdateResult<std::string> record_to_json(strict_json::Record const& record)
{
    std::string json;
    append_value(json, record);
    // Only paths can hold invalid UTF-8: all other texts come from readers that refuse it.
    if (!unicode::is_valid(json))
        return refuse(UpdateError::Serialization, "path contains invalid UTF-8 characters");
    return json;
}

} // namespace updater
