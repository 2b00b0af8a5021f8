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

    CoreResult<void> text(std::string&, TextForm const&);
    CoreResult<void> bytes(std::span<std::uint8_t>);

    CoreResult<void> value(NativeProtocol const& protocol, TypeId type, bsn::Reflection reflection, auto& target,
                           NoTrace)
    {
        if (read_plainly(protocol, type, target))
            return {};
        return from_value(TRY(bsn::decode_value(protocol, reader_, type, reflection)), target);
    }

    CoreResult<void> value(NativeProtocol const& protocol, TypeId type, bsn::Reflection reflection, auto& target,
                           TraceSink& sink)
    {
        auto decoded = TRY(bsn::decode_field_traced(protocol, reader_, type, sink.path(), sink.depth(), reflection));
        sink.append(std::move(decoded.traces));
        return from_value(decoded.value, target);
    }

    CoreResult<void> club_list(NativeProtocol const&, TypeId, std::vector<ClubSummary>&, ClubListEnd, NoTrace);
    CoreResult<void> club_list(NativeProtocol const&, TypeId, std::vector<ClubSummary>&, ClubListEnd, TraceSink&);

private:
    // A chat line's schema members are two integers and an empty struct; these spare them the general codec.
    // For anything else, errors included, they consume nothing and return false.

    template <std::unsigned_integral T>
    bool read_plainly(NativeProtocol const& protocol, TypeId type, Labelled<T>& target)
    {
        auto const number = read_unsigned(protocol, type, std::numeric_limits<T>::max());
        if (number)
            target.value = static_cast<T>(*number);
        return number.has_value();
    }
    bool read_plainly(NativeProtocol const&, TypeId, Unused&);
    bool read_plainly(NativeProtocol const&, TypeId, auto&) { return false; }

    std::optional<std::uint64_t> read_unsigned(NativeProtocol const&, TypeId, std::uint64_t largest);

    bsn::BitReader& reader_;
};

} // namespace sc2::layout
