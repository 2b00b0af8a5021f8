#pragma once
#include "core/error.h"
#include "system/bytes.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace sc2 {

struct BsnValue;
struct BsnField;

/// An optional value on the heap. Copying and comparing apply to the value itself.
class BsnBox {
public:
    BsnBox();
    explicit BsnBox(BsnValue);
    BsnBox(BsnBox const&);
    BsnBox(BsnBox&&) noexcept;
    BsnBox& operator=(BsnBox) noexcept;
    ~BsnBox();

    BsnValue const* get() const { return value_.get(); }
    BsnValue const& operator*() const { return *value_; }
    BsnValue const* operator->() const { return get(); }
    explicit operator bool() const { return value_ != nullptr; }

    bool operator==(BsnBox const&) const;

private:
    std::unique_ptr<BsnValue> value_;
};

struct BsnVoid {
    bool operator==(BsnVoid const&) const = default;
};

/// Four characters, the first in the most significant byte.
struct BsnFourCc {
    std::uint32_t code = 0;

    bool operator==(BsnFourCc const&) const = default;
};

/// Bit i is bit i % 8 of byte i / 8.
struct BsnBitArray {
    Bytes data;
    std::uint64_t bit_count = 0;

    bool operator==(BsnBitArray const&) const = default;
};

using BsnArray = std::vector<BsnValue>;

struct BsnOptional {
    BsnBox value;

    bool operator==(BsnOptional const&) const = default;
};

struct BsnChoice {
    /// The declared tag of the chosen alternative, not its position.
    Int128 index = 0;
    BsnBox value;

    bool operator==(BsnChoice const&) const = default;
};

struct BsnStruct {
    std::uint32_t type_id = 0;
    std::vector<BsnField> fields;

    /// The first field of that name.
    BsnField const* field_named(std::string_view) const;

    bool operator==(BsnStruct const&) const;
};

/// Any value of the native protocol, without its schema. It owns all values inside it.
struct BsnValue {
    std::variant<BsnVoid, bool, Int128, BsnFourCc, float, double, Bytes, std::string, BsnBitArray, BsnArray,
                 BsnOptional, BsnChoice, BsnStruct>
        value;

    template <typename Kind>
    Kind const* get_if() const
    {
        return std::get_if<Kind>(&value);
    }

    bool operator==(BsnValue const&) const;
};

struct BsnField {
    /// The member's declared index, which need not be its position.
    Int128 index = 0;
    std::optional<std::string> name;
    BsnValue value;

    bool operator==(BsnField const&) const = default;
};

} // namespace sc2

namespace sc2::bsn {

BsnValue make_optional(BsnValue);
BsnValue make_choice(Int128 index, BsnValue);

/// Packs up to four characters into the low end: "S2" is 0x5332.
constexpr std::uint32_t fourcc(std::string_view text)
{
    std::uint32_t code = 0;
    for (unsigned char const character : text)
        code = code << 8 | character;
    return code;
}

/// A short description of the value for traces: "17", "3 items", "variant 2".
std::string value_text(BsnValue const&);

} // namespace sc2::bsn
