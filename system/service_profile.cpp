#include "system/service_profile.h"

#include "system/files.h"
#include "system/folders.h"
#include "system/strings.h"

#include <fmt/core.h>

#include <limits>

Result<ServiceProfile> ServiceProfile::load(Environment const& environment, Path const& resources)
{
    if (auto const named = environment.non_empty("OMBRIVANTEL_SERVICE_PROFILE"))
        return read(*named);
    auto ours = read(resources / file_name);
    auto const folder = folders::user_data(environment);
    if (!folder || !files::exists(*folder / file_name))
        return ours;

    // The user's file may be older than this version and lack new fields, so the installed file supplies them.
    auto users = TRY(read(*folder / file_name));
    if (!ours)
        return users;
    if (auto const roots = ours->text(service_field::trusted_roots))
        ours->set(service_field::trusted_roots, resources / *roots);
    users.values_.merge(ours->values_);
    return users;
}

Result<ServiceProfile> ServiceProfile::read(Path const& file)
{
    auto const text = files::read_text(file);
    if (!text)
        return fail(text.error().within("could not read the service profile " + file.string()));

    ServiceProfile profile;
    profile.file_ = file;
    int line_number = 0;
    for (auto const raw_line : strings::split(*text, '\n')) {
        ++line_number;
        auto const line = strings::trim_ascii(raw_line);
        if (line.empty() || line.starts_with('#'))
            continue;
        auto const equals = line.find('=');
        if (equals == line.npos)
            return fail(
                fmt::format("line {} of the service profile {} is not \"name = value\"", line_number, file.string()));
        profile.set({strings::trim_ascii(line.substr(0, equals))},
                    std::string(strings::trim_ascii(line.substr(equals + 1))));
    }
    return profile;
}

Result<std::string> ServiceProfile::text(ServiceField field) const
{
    auto value = text_or_empty(field);
    if (value.empty())
        return fail(unfit(field, "is missing"));
    return value;
}

Result<std::uint16_t> ServiceProfile::port(ServiceField field) const
{
    auto const value = TRY(number(field));
    if (value == 0 || value > std::numeric_limits<std::uint16_t>::max())
        return fail(unfit(field, "is not a port"));
    return static_cast<std::uint16_t>(value);
}

Result<std::uint64_t> ServiceProfile::number(ServiceField field) const
{
    auto const digits = TRY(text(field));
    auto const value = digits.starts_with("0x") ? strings::parse_integer<std::uint64_t>(digits.substr(2), 16)
                                                : strings::parse_integer<std::uint64_t>(digits);
    if (!value)
        return fail(unfit(field, "is not a number"));
    return *value;
}

Result<Bytes> ServiceProfile::bytes(ServiceField field) const
{
    auto value = from_hex(TRY(text(field)));
    if (!value)
        return fail(unfit(field, "is not hexadecimal"));
    return *std::move(value);
}

std::string ServiceProfile::text_or_empty(ServiceField field) const
{
    auto const found = values_.find(field.name);
    return found != values_.end() ? found->second : "";
}

Result<net::TrustRoots> ServiceProfile::trust_roots() const
{
    auto const name = text_or_empty(service_field::trusted_roots);
    if (name.empty())
        return net::TrustRoots{};
    auto pem = files::read_text(file_.parent_path() / name);
    if (!pem)
        return fail(
            unfit(service_field::trusted_roots, fmt::format("names an unreadable file ({})", pem.error().text)));
    return net::TrustRoots{*std::move(pem)};
}

void ServiceProfile::set(ServiceField field, std::string value)
{
    values_.insert_or_assign(std::string(field.name), std::move(value));
}

Result<> ServiceProfile::write(Path const& file) const
{
    std::string text;
    for (auto const& [name, value] : values_)
        text += fmt::format("{} = {}\n", name, value);
    return files::replace(file, as_bytes(text));
}

Error ServiceProfile::unfit(ServiceField field, std::string_view problem) const
{
    return {.text = fmt::format("\"{}\" {} in the service profile{}{}", field.name, problem, file_.empty() ? "" : " ",
                                file_.string())};
}
