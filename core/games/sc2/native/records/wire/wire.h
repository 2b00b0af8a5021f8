#pragma once
#include "core/games/sc2/bsn/codec.h"
#include "core/games/sc2/native/records/wire/forms.h"
#include "core/games/sc2/native/records/wire/targets.h"
#include "core/games/sc2/native/records/wire/trace_sink.h"
#include "core/games/sc2/native/records/wire/walk.h"

#include <fmt/core.h>

#include <initializer_list>
#include <span>
#include <type_traits>

namespace sc2::layout {

/// The interface that record layouts use. A layout is a function that lists a record's parts in wire order:
///
///     wire.field("kind", channel.kind, uint8);
///     wire.unused("reserved", reserved(24));
///
/// The `Direction` determines whether the record is read or written. Reading fills a blank record; writing sends a copy
/// of a full one, with zeros for all unused parts. The `Sink` determines whether each part is also traced. So the
/// client, the protocol viewer and the realm share one layout for each record.
///
/// Where an operation has overloads with and without a `Step`, the one without leaves no trace.
template <typename Direction, typename Sink>
class Wire : public Walk {
public:
    static constexpr bool traced = Sink::enabled;

    /// While a `Scope` exists, traces are added below its step.
    class [[nodiscard]] Scope {
    public:
        Scope(Wire& wire, Step step) : wire_(wire)
        {
            if constexpr (traced)
                wire_.sink_.enter(step, wire_.position());
        }
        ~Scope()
        {
            if constexpr (traced)
                wire_.sink_.leave();
        }
        Scope(Scope const&) = delete;

    private:
        Wire& wire_;
    };

    Wire(NativeProtocol const& protocol, TypeId record_type, Direction direction, Sink& sink)
        : Walk(protocol, record_type), direction_(direction), sink_(sink)
    {}

    Scope enter(Step step) { return {*this, step}; }

    /// Traces the current scope, or the whole record if there is no scope.
    template <typename... Arguments>
    void describe(std::string_view label, fmt::format_string<Arguments const&...> text, Arguments const&... arguments)
    {
        if constexpr (traced)
            sink_.describe({sink_.start(), position()}, label, fmt::format(text, arguments...));
    }

    /// Traces bits that were already read or written.
    void note(Step step, BitRange bits, std::string_view label, auto const& value)
    {
        if constexpr (traced)
            sink_.note(step, bits, label, value);
    }

    void keep_trace_order()
    {
        if constexpr (traced)
            sink_.keep_order();
    }

    // Numbers, booleans, enumerations and texts.

    template <typename T>
    BitRange field(T& value, NumberForm const& form)
    {
        constexpr std::int64_t smallest = std::is_signed_v<T> ? std::numeric_limits<std::int32_t>::min() : 0;
        auto const start = position();
        auto bits = (static_cast<std::uint64_t>(value) - smallest) ^ form.inverted;
        if (ok()) [[likely]]
            checked(direction_.number(bits, form.bits));
        value = static_cast<T>((bits ^ form.inverted) + smallest);
        return {start, position()};
    }

    template <typename T>
    void field(Step step, T& value, NumberForm const& form)
    {
        auto const bits = field(value, form);
        if (form.inverted)
            note(step, bits, form.label, static_cast<bool>(value));
        else
            note(step, bits, form.label, static_cast<std::conditional_t<std::is_signed_v<T>, T, std::uint64_t>>(value));
    }

    BitRange field(std::string& text, TextForm const& form)
    {
        auto const start = position();
        if (ok()) [[likely]]
            checked(direction_.text(text, form));
        return {start, position()};
    }

    void field(Step step, std::string& text, TextForm const& form) { note(step, field(text, form), form.label, text); }

    /// A field that determines what follows but isn't kept in the record. Writes `choice`, or returns the value read.
    template <typename T>
    T choose(T choice, NumberForm const& form)
    {
        field(choice, form);
        return choice;
    }

    template <typename T>
    T choose(Step step, T choice, NumberForm const& form)
    {
        field(step, choice, form);
        return choice;
    }

    template <typename T>
    bool present(std::optional<T> const& optional)
    {
        return choose(optional.has_value(), optional_flag);
    }

    void unused(Step step, NumberForm const& form) { choose(step, std::uint64_t{0}, form); }
    void unused(Step step, TextForm const& form)
    {
        std::string text;
        field(step, text, form);
    }
    void unused_signed(Step step) { choose(step, std::int32_t{0}, int32); }

    void skip(std::initializer_list<unsigned> widths)
    {
        for (auto const bits : widths)
            choose(std::uint64_t{0}, {bits});
    }

    /// Reads or writes `bytes.size()` bytes, starting at the next byte boundary.
    void bytes(Step step, std::span<std::uint8_t> bytes)
    {
        auto const scope = enter(step);
        if (ok())
            checked(direction_.bytes(bytes));
        describe("bytes", "{} bytes", bytes.size());
    }

    template <std::unsigned_integral T>
    void narrow(Int128 number, T& target, std::string_view label)
    {
        target = checked(narrowed<T>(number, label));
    }

    // Lists.

    std::size_t count(std::size_t count, ListForm const& form)
    {
        require(count >= form.min_count || Direction::fills_record, "list has too few elements");
        require(count <= form.max_count, form.too_many);
        count = choose(count - form.min_count, {form.count_bits}) + form.min_count;
        return require(count <= form.max_count, form.too_many) ? count : 0;
    }

    std::size_t count(Step step, std::size_t given, ListForm const& form)
    {
        auto const start = position();
        auto const counted = count(given, form);
        if (!form.count_label.empty())
            note(step, {start, position()}, form.count_label, counted);
        return counted;
    }

    template <typename T>
    void list(Step step, std::vector<T>& elements, ListForm const& form, auto&& walk_element)
    {
        auto const scope = enter(step);
        elements.resize(count("count", elements.size(), form));
        walk_elements(elements.size(), form, [&](std::size_t index) { walk_element(elements[index]); });
    }

    /// A list whose elements the record doesn't keep. Returns their number.
    std::size_t unused_list(Step step, std::size_t given, ListForm const& form, auto&& walk_element)
    {
        auto const scope = enter(step);
        auto const counted = count("count", given, form);
        walk_elements(counted, form, [&](std::size_t) { walk_element(); });
        return counted;
    }

    /// The whole body of a record that lists groups.
    void club_list(auto& clubs, ClubListEnd end)
    {
        checked(direction_.club_list(protocol(), record_type(), clubs, end, sink_));
    }

    // Parts that are encoded as described by the schema.

    void value(Step step, TypeId type, auto&& target, bsn::Reflection reflection = bsn::Reflection::Allowed)
    {
        auto const scope = enter(step);
        if (ok()) [[likely]]
            checked(direction_.value(protocol(), type, reflection, target, sink_));
    }

    void member(Step step, TypeId structure, std::string_view name, auto&& target)
    {
        value(step, member_type(structure, name), target);
    }

    void member(Step step, KnownMember const& member, auto&& target)
    {
        if constexpr (Direction::fills_record && !traced) {
            if (ok() && direction_.read_plainly(member, target)) [[likely]]
                return;
        }
        value(step, member.type, target);
    }

    void unused_value(Step step, TypeId type) { value(step, type, Unused{}); }
    void unused_member(Step step, TypeId structure, std::string_view name) { member(step, structure, name, Unused{}); }

    /// Traces each member under its own name.
    void unused_members(TypeId structure, std::initializer_list<char const*> names)
    {
        for (auto const* name : names)
            unused_member(name, structure, name);
    }

private:
    std::uint64_t position() const { return direction_.position(); }

    void walk_elements(std::size_t count, ListForm const& form, auto&& walk_element)
    {
        for (std::size_t index = 0; index < count && ok(); ++index) {
            auto const scope = enter({index, form.element_levels});
            walk_element(index);
        }
        if (!form.label.empty())
            describe(form.label, "{} items", count);
    }

    Direction direction_;
    Sink& sink_;
};

} // namespace sc2::layout
