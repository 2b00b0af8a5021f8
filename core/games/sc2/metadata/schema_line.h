#pragma once
#include "core/games/sc2/metadata/schema.h"

#include <optional>
#include <string_view>

namespace sc2 {

/// One line of a schema file, read from left to right. Spaces and backquotes between words are ignored.
class SchemaLine {
public:
    explicit SchemaLine(std::string_view text) : rest_(text) {}

    bool is_at_end();

    /// Skips `text` if it comes next, and returns whether it did.
    bool take(std::string_view text);
    CoreResult<> expect(std::string_view text);

    /// Reads a name of letters, digits, "_" and "::". Empty if none comes next.
    std::string_view take_name();
    CoreResult<Int128> read_number();

    /// Reads what follows a "(", up to the ")": the kind of a type, its range and its marks.
    CoreResult<NativeTypeDescription> read_kind();

    /// Reads what follows "wire:".
    CoreResult<WireOrder> read_wire_order();

    tl::unexpected<CoreError> fail_expecting(std::string_view what) const;

private:
    void skip_blanks();
    CoreResult<BsnRange> read_range();
    CoreResult<LayoutField> read_layout_field();

    std::string_view rest_;
};

} // namespace sc2
