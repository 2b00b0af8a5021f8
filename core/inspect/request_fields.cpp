/*
 * Reads an outgoing request bit by bit and appends rows on the way. The layout of the route says
 * which parts follow each other, and the walk over it calls back into `RequestReader` for numbers,
 * texts and values described by the schema. These callbacks share the reader's position: each
 * notes it before reading, and a new row ends wherever the reader stands when the row is added. A
 * row must therefore be added before anything further is read.
 */
#include "core/inspect/request_fields.h"

#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/request_walk.h"
#include "core/inspect/native_payload.h"
#include "system/unicode.h"

namespace inspect {
namespace {

using sc2::request::Number;
using sc2::request::SchemaValue;
using sc2::request::Text;

std::string number_text(Number const& part, std::uint64_t value)
{
    // `names` is indexed with the number as read, so a part with names needs one for each value
    // that its bits can hold.
    if (!part.names.empty())
        return std::string(part.names[value]);
    if (part.shown == Number::Shown::AsCharacters)
        return sc2::bsn::value_text({sc2::BsnFourCc{static_cast<std::uint32_t>(value)}});
    // Only the shown text is raised. The walk still gets the number as read.
    return std::to_string(part.shown == Number::Shown::PlusOne ? value + 1 : value);
}

// Describes the length prefix as a number of its own, so that it's read, shown and checked against
// its bounds like other numbers.
Number length_of(Text const& text)
{
    return {
        .path = text.form == Text::Form::Name ? ".encoded_length" : ".length",
        .depth = text.depth + 1,
        .label = text.length_label,
        .bits = text.length_bits,
        .bounds = text.length_bounds,
    };
}

class RequestReader final : public sc2::request::Walk {
public:
    RequestReader(sc2::NativeProtocol const& protocol, sc2::bsn::BitReader& reader, InspectedFields& rows)
        : protocol_(protocol), reader_(reader), rows_(rows)
    {}

private:
    CoreResult<std::uint64_t> number(Number const& part, std::string const& scope) override
    {
        auto const start = reader_.position();
        auto const value = TRY(reader_.read_bits(part.bits));
        add(scope + std::string(part.path), number_text(part, value), part.label, start, part.depth);
        return value;
    }

    CoreResult<> text(Text const& part, std::string const& scope) override
    {
        auto const path = scope + std::string(part.path);
        // The bounds apply to the number as read and `min_bytes` is added afterwards. With a
        // minimum of 2, an encoded length of 2 stands for the four bytes of "Mira".
        auto const length = TRY(checked_number(length_of(part), path)) + part.min_bytes;
        // Must come before `content`, where the reader would align itself and pass over the filler
        // unseen.
        if (part.form == Text::Form::Strict)
            TRY(zero_filler(part, path));
        // Past this point the text is loose and had no filler row, so the last row is still the
        // one that `checked_number` added for the length.
        if (part.form != Text::Form::Loose)
            return content(part, path, length);

        // The row of the length goes below that of the text.
        auto length_row = std::move(rows_.back());
        rows_.pop_back();
        TRY(content(part, path, length));
        rows_.push_back(std::move(length_row));
        return {};
    }

    CoreResult<> schema_value(SchemaValue const& part, std::string const& scope) override
    {
        auto const type = TRY(protocol_.metadata().type_id_named(part.type_name));
        auto const path = scope + std::string(part.path);
        // Decoding moves the shared reader past the value, so the walk goes on with the next part.
        auto traced = TRY(sc2::bsn::decode_field_traced(protocol_, reader_, type, path, part.depth));
        push_traces(rows_, std::move(traced.traces));
        return {};
    }

    CoreResult<> zero_filler(Text const& part, std::string const& path)
    {
        auto const start = reader_.position();
        // At bit 74 this is 6, which brings the reader to bit 80. On a boundary it's 0, and no row
        // is added.
        auto const count = sc2::bsn::bits_to_byte_boundary(start);
        if (TRY(reader_.read_bits(count)) != 0)
            return fail(CoreError::Native, std::string(part.bad_filler));
        if (count != 0)
            add(path + ".alignment", fmt::format("{} zero bits", count), "padding", start, part.depth + 1,
                BitRegion::Padding);
        return {};
    }

    CoreResult<> content(Text const& part, std::string const& path, std::uint64_t length)
    {
        // Taken before the reader aligns itself, so the row also covers skipped filler: text with
        // its bytes at 24..40 is shown at 21..40 if its length ended at bit 21. For strict text
        // the filler is already read, and the row starts at the first byte.
        auto const start = reader_.position();
        auto const bytes = TRY(reader_.view_byte_aligned(length));
        // Only strict text is rejected for invalid UTF-8. Other text is repaired for display, and
        // binary content is shown in hex.
        if (part.form == Text::Form::Strict && !unicode::is_valid(as_text(bytes)))
            return fail(CoreError::Native, std::string(part.bad_content));
        if (part.form == Text::Form::Binary)
            add(path, to_hex(bytes), "bytes", start, part.depth);
        else
            add(path, unicode::repaired(as_text(bytes)), "string", start, part.depth);
        return {};
    }

    void add(std::string path, std::string value, std::string_view label, std::uint64_t start, std::uint64_t depth,
             BitRegion region = BitRegion::Payload)
    {
        rows_.push_back({std::move(path), std::move(value), label, start, reader_.position(), depth, true, region});
    }

    sc2::NativeProtocol const& protocol_;
    sc2::bsn::BitReader& reader_;
    InspectedFields& rows_;
};

} // namespace

CoreResult<> dissect_outgoing_request(sc2::NativeProtocol const& protocol, sc2::Route route,
                                      sc2::bsn::BitReader& reader, InspectedFields& rows)
{
    auto const* const layout = sc2::request::layout_for(route);
    if (!layout)
        return fail(CoreError::Native, "outgoing route has no structured decoder");
    // The final dot belongs to the scope, because parts append their own path directly to it.
    return RequestReader(protocol, reader, rows).walk(layout->parts, "payload.");
}

} // namespace inspect
