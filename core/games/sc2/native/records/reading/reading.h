#pragma once
#include "core/games/sc2/native/records/reading/club_scan.h"
#include "core/games/sc2/native/records/reading/from_value.h"
#include "core/games/sc2/native/records/wire/wire.h"

namespace sc2::layout {

/// The direction of a `Wire` that fills a record from received bits.
class Reading {
public:
    static constexpr bool fills_record = true;

    explicit Reading(bsn::BitReader& reader) : reader_(reader) {}

    std::uint64_t position() const { return reader_.position(); }

    CoreResult<void> number(std::uint64_t& number, unsigned bits)
    {
        number = TRY(reader_.read_bits(bits));
        return {};
    }

    CoreResult<void> text(std::string& text, TextForm const& form)
    {
        auto const length = form.min_bytes + TRY(reader_.read_bits(form.length_bits));
        TRY(form.check_length(length));
        auto const received = as_text(TRY(reader_.view_byte_aligned(length)));
        // Faster than an assignment, which must handle overlapping strings.
        text.clear();
        text.append(received);
        // Users choose the text. A refused record would end the session of everybody who receives it.
        if (!unicode::is_valid(text)) [[unlikely]]
            text = unicode::repaired(text);
        return {};
    }

    CoreResult<void> bytes(std::span<std::uint8_t>);

    CoreResult<void> value(NativeProtocol const& protocol, TypeId type, bsn::Reflection reflection, auto& target,
                           NoTrace)
    {
        return from_value(TRY(bsn::decode_value(protocol, reader_, type, reflection)), target);
    }

    CoreResult<void> value(NativeProtocol const& protocol, TypeId type, bsn::Reflection reflection, auto& target,
                           TraceSink& sink)
    {
        if (sink.has_enough()) {
            // Skip to the end, so that the traces of the enclosing fields extend to there.
            TRY(reader_.seek(reader_.bit_limit()));
            return fail(CoreError::Native, "there is more than a viewer lists");
        }
        return from_value(TRY(bsn::decode_field_traced(protocol, reader_, type, sink.path(), sink.depth(), reflection,
                                                       sink.fields())),
                          target);
    }

    CoreResult<void> club_list(NativeProtocol const&, TypeId, std::vector<ClubSummary>&, ClubListEnd, NoTrace);
    CoreResult<void> club_list(NativeProtocol const&, TypeId, std::vector<ClubSummary>&, ClubListEnd, TraceSink&);

    // Fast path for plain members, without the general codec. For anything else, including errors, these functions
    // consume nothing and return false.

    bool read_plainly(KnownMember const& member, Unused) { return member.plain_bits == 0u; }

    template <std::unsigned_integral T>
    bool read_plainly(KnownMember const& member, Labelled<T> target)
    {
        auto const bits = member.plain_bits.value_or(0);
        if (bits == 0 || bits > std::numeric_limits<T>::digits || bits > reader_.remaining())
            return false;
        auto ahead = reader_;
        target.value = static_cast<T>(*ahead.read_bits(bits));
        if (target.value > member.largest)
            return false;
        reader_ = ahead;
        return true;
    }

private:
    bsn::BitReader& reader_;
};

} // namespace sc2::layout
