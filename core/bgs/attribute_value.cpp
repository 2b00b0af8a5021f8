#include "core/bgs/attribute_value.h"

#include "system/overloaded.h"
#include "system/strings.h"

namespace bgs {

CoreResult<AttributeValue> only_value_of(Variant variant)
{
    std::vector<AttributeValue> values;
    auto const collect = [&]<class Kind>(std::type_identity<Kind>, auto& field) {
        if (field)
            values.emplace_back(Kind{std::move(*field)});
    };
    collect(std::type_identity<bool>{}, variant.bool_value);
    collect(std::type_identity<std::int64_t>{}, variant.int_value);
    collect(std::type_identity<double>{}, variant.float_value);
    collect(std::type_identity<std::string>{}, variant.string_value);
    collect(std::type_identity<SecretBuffer>{}, variant.blob_value);
    collect(std::type_identity<MessageValue>{}, variant.message_value);
    collect(std::type_identity<FourCcValue>{}, variant.fourcc_value);
    collect(std::type_identity<std::uint64_t>{}, variant.uint_value);
    collect(std::type_identity<EntityId>{}, variant.entity_id_value);
    if (values.size() != 1)
        return fail(CoreError::BgsWire, "GameUtilities Variant must contain exactly one typed value");
    return std::move(values.front());
}

std::string debug_text(AttributeValue const& value)
{
    return std::visit(
        Overloaded{
            [](bool truth) { return fmt::format("Bool({})", truth); },
            [](std::int64_t number) { return fmt::format("Signed({})", number); },
            [](double number) { return fmt::format("Float({})", strings::float_debug_text(number)); },
            [](std::string const&) { return std::string("String(<suppressed>)"); },
            [](SecretBuffer const& blob) { return fmt::format("Blob {{ length: {} }}", blob.size()); },
            [](MessageValue const& message) { return fmt::format("Message {{ length: {} }}", message.bytes.size()); },
            [](FourCcValue const& code) { return fmt::format("FourCc({})", strings::quoted(code.text)); },
            [](std::uint64_t number) { return fmt::format("Unsigned({})", number); },
            [](EntityId) { return std::string("EntityId(<suppressed>)"); },
        },
        value);
}

} // namespace bgs
