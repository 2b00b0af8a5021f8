/*
 * Turns an `Outline` tree into text by recursive descent. `debug_fmt` creates a `Printer` for one
 * outline; its `print` picks the brackets for each form, and `print_parts` recurses into the
 * children. Both forms share this path and differ only in `separate` and in the trailing commas.
 * The depth and the text accumulate in the printer.
 */
#include "core/games/sc2/native/records/debug_text.h"

#include "system/strings.h"

namespace sc2 {
namespace {

using Form = Outline::Form;
using Parts = std::vector<Outline>;

constexpr std::size_t indent_width = 4;
constexpr std::string_view more_members = "..";

// Stands in for a list whose content is not shown: a literal with the number of its parts.
Outline count_of(Outline const& list, std::string_view member)
{
    return {.text = std::to_string(list.parts.size()), .member = member};
}

class Printer {
public:
    explicit Printer(DebugForm form) : multi_line_(form == DebugForm::MultiLine) {}

    void print(Outline const& outline)
    {
        switch (outline.form) {
        case Form::Literal: text_ += outline.text; break;
        case Form::Text: text_ += strings::quoted(outline.text); break;
        case Form::Optional: print_tuple(outline.parts.empty() ? "None" : "Some", outline.parts); break;
        case Form::List: print_parts('[', outline.parts, ']'); break;
        case Form::Tuple: print_tuple(outline.text, outline.parts); break;
        case Form::Record: print_record(outline.text, outline.parts); break;
        }
    }

    std::string text() && { return std::move(text_); }

private:
    void print_tuple(std::string_view name, Parts const& parts)
    {
        text_ += name;
        // Without parts only the name is printed, as in `None`, with no empty parentheses.
        if (!parts.empty())
            print_parts('(', parts, ')');
    }

    void print_record(std::string_view name, Parts const& parts)
    {
        text_.append(name).append(" ");
        // These two records select their parts by position, so the order must match the one in
        // which their outlines list the members.
        if (name == "ConnectionMessageFrame")
            print_members({parts[0],
                           count_of(parts[1], "header_count"),
                           count_of(parts[2], "payload_bytes"),
                           {.text = std::string(more_members)}});
        else if (name == "CacheStreamItem")
            print_members({parts[0], {.form = Form::Text, .text = "<redacted>", .member = parts[1].member}});
        else
            print_members(parts);
    }

    void print_members(Parts const& parts) { print_parts('{', parts, '}', " "); }

    void print_parts(char opening, Parts const& parts, char closing, std::string_view padding = "")
    {
        text_ += opening;
        ++depth_;
        for (auto const& part : parts) {
            // Comparing addresses finds the first part even when a later one has an equal value.
            separate(&part == &parts.front() ? padding : ", ");
            if (!part.member.empty())
                text_.append(part.member).append(": ");
            print(part);
            // In the multi-line form each part ends with a comma, also the last; only the `..`
            // marker has none.
            if (multi_line_ && !(part.form == Form::Literal && part.text == more_members))
                text_ += ',';
        }
        --depth_;
        // The depth is already lowered, so the closing bracket aligns with the line that opened
        // it. An empty list skips this and stays `[]` in both forms.
        if (!parts.empty())
            separate(padding);
        text_ += closing;
    }

    void separate(std::string_view on_one_line)
    {
        if (multi_line_)
            text_.append("\n").append(depth_ * indent_width, ' ');
        else
            text_ += on_one_line;
    }

    bool multi_line_;
    std::size_t depth_ = 0;
    std::string text_;
};

} // namespace

std::string debug_fmt(Outline const& outline, DebugForm form)
{
    Printer printer(form);
    printer.print(outline);
    return std::move(printer).text();
}

} // namespace sc2
