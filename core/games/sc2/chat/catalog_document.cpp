#include "core/games/sc2/chat/catalog_document.h"

#include "system/decimal.h"
#include "system/unicode.h"

#include <expat.h>
#include <fmt/core.h>

#include <memory>

namespace sc2::chat {
namespace {

/// The parser's separator between a namespace and a local name.
constexpr char namespace_separator = ' ';

std::optional<std::uint16_t> entry_id(std::string_view element, XML_Char const** attributes)
{
    auto const local_name = element.substr(element.rfind(namespace_separator) + 1);
    if (local_name != "e")
        return std::nullopt;
    for (; *attributes; attributes += 2) {
        if (std::string_view(attributes[0]) == "id")
            return strings::parse_decimal<std::uint16_t>(attributes[1]);
    }
    return std::nullopt;
}

/// Collects an entry's text from its start tag up to the next node of any other kind.
class EntryReader {
public:
    EntryReader()
    {
        auto* parser = parser_.get();
        XML_SetUserData(parser, this);
        XML_SetStartElementHandler(parser, [](void* self, XML_Char const* name, XML_Char const** attributes) {
            from(self).end_text();
            from(self).id_ = entry_id(name, attributes);
        });
        XML_SetCharacterDataHandler(
            parser, [](void* self, XML_Char const* text, int length) { from(self).text_.append(text, length); });
        XML_SetEndElementHandler(parser, other_node<XML_Char const*>);
        XML_SetCommentHandler(parser, other_node<XML_Char const*>);
        XML_SetProcessingInstructionHandler(parser, other_node<XML_Char const*, XML_Char const*>);
        XML_SetStartDoctypeDeclHandler(parser, [](void* self, auto...) {
            from(self).has_doctype_ = true;
            XML_StopParser(from(self).parser_.get(), XML_FALSE);
        });
    }

    Result<std::vector<CatalogEntry>> read(std::string_view document) &&
    {
        auto* parser = parser_.get();
        if (XML_Parse(parser, document.data(), static_cast<int>(document.size()), XML_TRUE) == XML_STATUS_OK)
            return std::move(entries_);
        auto const* problem =
            has_doctype_ ? "a document type declaration is not allowed" : XML_ErrorString(XML_GetErrorCode(parser));
        return fail(fmt::format("catalog XML is invalid: {} at line {}", problem, XML_GetCurrentLineNumber(parser)));
    }

private:
    static EntryReader& from(void* user_data) { return *static_cast<EntryReader*>(user_data); }

    template <class... Ignored>
    static void other_node(void* self, Ignored...)
    {
        from(self).end_text();
    }

    void end_text()
    {
        if (auto const text = unicode::trim(text_); id_ && !text.empty())
            entries_.push_back({*id_, std::string(text)});
        id_.reset();
        text_.clear();
    }

    std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)> parser_{
        XML_ParserCreateNS("UTF-8", namespace_separator), XML_ParserFree};
    std::vector<CatalogEntry> entries_;
    std::optional<std::uint16_t> id_;
    std::string text_;
    bool has_doctype_ = false;
};

} // namespace

Result<std::vector<CatalogEntry>> read_catalog_document(std::string_view document)
{
    if (!unicode::is_valid(document))
        return fail("catalog is not UTF-8: invalid byte sequence");
    return EntryReader().read(document);
}

} // namespace sc2::chat
