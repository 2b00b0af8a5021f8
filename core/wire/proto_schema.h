#pragma once
#include "core/error.h"
#include "core/wire/protobuf.h"
#include "system/bytes.h"
#include "system/secret.h"

#include <bit>
#include <optional>
#include <span>
#include <string>
#include <vector>

/// Protobuf messages as plain structs. Each has a `static proto::Schema const schema`, a table of its fields from
/// which it is both read and written. A `std::optional` member is written when present, a `std::vector` is a repeated
/// field, and any other member is always written.
namespace proto {

/// Why a message does not decode, and in which fields, innermost first.
struct DecodeFault {
    std::string description;
    std::vector<CoreError::FieldPlace> stack;
};

template <class T = void>
using Decoded = Result<T, DecodeFault>;

/// The limits for the rest of a message.
struct Allowance {
    int levels;             ///< Of groups and messages that may still be nested.
    std::size_t& list_size; ///< Memory left for lists, since 2 received bytes can take hundreds.

    Allowance within() const { return {levels - 1, list_size}; }
};

struct FieldSchema {
    std::uint32_t number;
    std::string_view name;
    /// The type of one value. Repeated numbers may also come packed into `Bytes`.
    WireType type;
    bool repeated;
    Decoded<> (*merge)(void* message, Field const&, Allowance);
    void (*write)(SecretBuffer&, std::uint32_t number, void const* message);
};

struct Schema {
    std::string_view name;
    std::span<FieldSchema const> fields;
};

template <class T>
concept Message = requires
{
    T::schema.fields;
};

/// The encoding of a whole number. `LooseText` is for a text that may be invalid UTF-8, `SoundItems` for a list of
/// messages from which those that don't decode are left out.
enum class Coding { Varint, Fixed, LooseText, SoundItems };

/// `field<&Header::token>(3, "token")`
template <auto member, Coding coding = Coding::Varint>
constexpr FieldSchema field(std::uint32_t number, std::string_view name);

/// Follows protobuf's rules: unknown fields are skipped, a later value replaces an earlier one, messages merge.
template <Message M>
CoreResult<M> decode(ByteView);

/// Returns wiped memory, since many messages carry a credential.
template <Message M>
SecretBuffer encode(M const&);

namespace detail {

constexpr int most_levels = 100;
constexpr std::size_t largest_lists = 32 << 20;

Decoded<> merge_message(Schema const&, void* message, ByteView, Allowance);
/// Takes one more element from the allowance.
Decoded<> take_room(std::size_t element_size, Allowance);
void write_message(SecretBuffer&, Schema const&, void const* message);
Decoded<> merge_text(std::string&, ByteView);

template <class T>
constexpr bool is_bytes = std::same_as<T, Bytes> || std::same_as<T, SecretBuffer>;

template <class T, Coding coding>
constexpr WireType wire_type_of()
{
    if constexpr (!std::is_arithmetic_v<T>)
        return WireType::Bytes;
    else if constexpr (std::integral<T> && coding == Coding::Varint)
        return WireType::Varint;
    else
        return sizeof(T) == 4 ? WireType::Fixed32 : WireType::Fixed64;
}

/// A member that holds exactly one value.
template <class T, Coding coding>
struct Slot {
    static constexpr auto type = wire_type_of<T, coding>();
    static constexpr bool repeated = false;

    static Decoded<> merge(T& value, Field const& field, [[maybe_unused]] Allowance allowance)
    {
        if constexpr (Message<T>)
            return merge_message(T::schema, &value, field.bytes, allowance.within());
        else if constexpr (coding == Coding::LooseText)
            value = as_text(field.bytes);
        else if constexpr (std::same_as<T, std::string>)
            return merge_text(value, field.bytes);
        else if constexpr (is_bytes<T>)
            value.assign(field.bytes.begin(), field.bytes.end());
        else if constexpr (std::same_as<T, double>)
            value = std::bit_cast<double>(field.value);
        else
            value = static_cast<T>(field.value);
        return {};
    }

    static void write(SecretBuffer& out, std::uint32_t number, T const& value)
    {
        if constexpr (Message<T>)
            put_bytes(out, number, encode(value));
        else if constexpr (std::same_as<T, std::string>)
            put_bytes(out, number, as_bytes(value));
        else if constexpr (is_bytes<T>)
            put_bytes(out, number, value);
        else if constexpr (type == WireType::Fixed64)
            put_fixed64(out, number, std::bit_cast<std::uint64_t>(value));
        else if constexpr (type == WireType::Fixed32)
            put_fixed32(out, number, value);
        else
            put_varint(out, number, static_cast<std::uint64_t>(value));
    }
};

template <class T, Coding coding>
struct Slot<std::optional<T>, coding> : Slot<T, coding> {
    static Decoded<> merge(std::optional<T>& value, Field const& field, Allowance allowance)
    {
        return Slot<T, coding>::merge(value ? *value : value.emplace(), field, allowance);
    }

    static void write(SecretBuffer& out, std::uint32_t number, std::optional<T> const& value)
    {
        if (value)
            Slot<T, coding>::write(out, number, *value);
    }
};

template <class T, Coding coding>
requires(!is_bytes<std::vector<T>>) struct Slot<std::vector<T>, coding> : Slot<T, coding> {
    static constexpr bool repeated = true;

    static Decoded<> merge(std::vector<T>& values, Field const& field, Allowance allowance)
    {
        TRY(take_room(sizeof(T), allowance));
        T value{};
        auto merged = Slot<T, coding>::merge(value, field, allowance);
        if (merged)
            values.push_back(std::move(value));
        return coding == Coding::SoundItems ? Decoded<>() : merged;
    }

    static void write(SecretBuffer& out, std::uint32_t number, std::vector<T> const& values)
    {
        for (T const& value : values)
            Slot<T, coding>::write(out, number, value);
    }
};

template <class>
struct MemberPointer;

template <class M, class T>
struct MemberPointer<T M::*> {
    using Owner = M;
    using Type = T;
};

} // namespace detail

template <auto member, Coding coding>
constexpr FieldSchema field(std::uint32_t number, std::string_view name)
{
    using Pointer = detail::MemberPointer<decltype(member)>;
    using Owner = typename Pointer::Owner;
    using Slot = detail::Slot<typename Pointer::Type, coding>;
    return {
        .number = number,
        .name = name,
        .type = Slot::type,
        .repeated = Slot::repeated,
        .merge =
            [](void* message, Field const& value, Allowance allowance) {
                return Slot::merge(static_cast<Owner*>(message)->*member, value, allowance);
            },
        .write = [](SecretBuffer& out, std::uint32_t as_number,
                    void const* message) { Slot::write(out, as_number, static_cast<Owner const*>(message)->*member); },
    };
}

template <Message M>
CoreResult<M> decode(ByteView bytes)
{
    M message;
    auto list_size = detail::largest_lists;
    if (auto const merged = detail::merge_message(M::schema, &message, bytes, {detail::most_levels, list_size});
        !merged)
        return fail(CoreError::protobuf_decode(merged.error().description, merged.error().stack));
    return message;
}

template <Message M>
SecretBuffer encode(M const& message)
{
    SecretBuffer out;
    detail::write_message(out, M::schema, &message);
    return out;
}

} // namespace proto
