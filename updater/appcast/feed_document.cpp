/*
 * Turns the text of an XML feed into a list of items with expat, in two passes over the same
 * document. The first pass only looks for content that must be refused, and the second, which
 * collects the children of each item, runs only if the first succeeded. Both passes hand their
 * object to expat as user data, because the handlers are plain functions without captures and find
 * the object again through from().
 */
#include "updater/appcast/feed_document.h"

#include <expat.h>
#include <fmt/core.h>

#include <cstring>
#include <memory>

namespace updater {
namespace {

/// The parser writes this character between a namespace and a local name.
constexpr char namespace_separator = ' ';
constexpr std::size_t longest_namespace = 256;

using Parser = std::unique_ptr<XML_ParserStruct, decltype(&XML_ParserFree)>;

/// A handler that stops the parser leaves its reason in `refusal`.
Result<> parse(XML_Parser parser, std::string_view document, char const* const& refusal = nullptr)
{
    // The length has to fit in an int. XML_TRUE marks this as the whole document, so an element
    // left open is an error here, and the parser can't be used for a second document.
    if (XML_Parse(parser, document.data(), static_cast<int>(document.size()), XML_TRUE) == XML_STATUS_OK)
        return {};
    auto const* const problem = refusal ? refusal : XML_ErrorString(XML_GetErrorCode(parser));
    return fail(fmt::format("{} at line {}", problem, XML_GetCurrentLineNumber(parser)));
}

/// Refuses documents that would take gigabytes of memory: those with entities, or with long namespaces, which the
/// parser copies for each attribute before any handler could stop it. This is why a separate pass without namespace
/// processing comes first.
class Screening {
public:
    Screening()
    {
        XML_SetUserData(parser_.get(), this);
        XML_SetStartDoctypeDeclHandler(parser_.get(), [](void* self, auto...) {
            from(self).refuse("a document type declaration is not allowed");
        });
        XML_SetStartElementHandler(parser_.get(), [](void* self, XML_Char const*, XML_Char const** attributes) {
            from(self).check_namespaces(attributes);
        });
    }

    // The reason goes to parse() by reference, because a handler sets it only while the parser
    // runs. A pointer copied at the call would still be null.
    Result<> check(std::string_view document) && { return parse(parser_.get(), document, refusal_); }

private:
    static Screening& from(void* user_data) { return *static_cast<Screening*>(user_data); }

    void check_namespaces(XML_Char const** attributes)
    {
        // Names and values alternate, and a null name ends the list. Without namespace processing,
        // declarations such as xmlns or xmlns:a show up here as ordinary attributes. A namespace
        // of 256 bytes passes, one of 257 is refused.
        for (; *attributes; attributes += 2)
            if (std::string_view(attributes[0]).starts_with("xmlns") && std::strlen(attributes[1]) > longest_namespace)
                return refuse("a namespace is too long");
    }

    void refuse(char const* reason)
    {
        refusal_ = reason;
        // XML_FALSE makes the stop final, so XML_Parse() reports an error and parse() prefers the
        // stored reason to expat's own message.
        XML_StopParser(parser_.get(), XML_FALSE);
    }

    Parser parser_{XML_ParserCreate("UTF-8"), XML_ParserFree};
    char const* refusal_ = nullptr;
};

// Without a separator, rfind() gives npos, and adding 1 wraps around to 0, so the whole name is
// returned.
std::string_view local_name(std::string_view name)
{
    return name.substr(name.rfind(namespace_separator) + 1);
}

// A name without a namespace has an empty URI here and so belongs to Other.
FeedElement::Space space_of(std::string_view name)
{
    auto const separator = name.rfind(namespace_separator);
    auto const uri = name.substr(0, separator == name.npos ? 0 : separator);
    using enum FeedElement::Space;
    return uri == appcast_namespace ? Appcast : uri == update_namespace ? Update : Other;
}

// Attributes lose their namespace but keep their order, so two of them can end up with the same
// name. FeedElement::attribute() then finds the first.
FeedElement element_of(std::string_view name, XML_Char const** attributes)
{
    FeedElement element{space_of(name), std::string(local_name(name))};
    for (; *attributes; attributes += 2)
        element.attributes.emplace_back(local_name(attributes[0]), attributes[1]);
    return element;
}

// Keeps a stack with one entry for each open element. An element is recorded only if the entry
// below it is an item, so deeper descendants are dropped. For an item with a title "Hi", opening
// the item pushes index 0, opening the title adds an element to item 0, and the text is then
// appended to that element.
class ItemReader {
public:
    ItemReader()
    {
        auto* const parser = parser_.get();
        XML_SetUserData(parser, this);
        XML_SetElementHandler(
            parser,
            [](void* self, XML_Char const* name, XML_Char const** attributes) { from(self).open(name, attributes); },
            [](void* self, XML_Char const*) { from(self).close(); });
        XML_SetCharacterDataHandler(parser, [](void* self, XML_Char const* text, int length) {
            from(self).add_text({text, text + length});
        });
        // A comment or a processing instruction ends the text for good, so what follows it in the
        // same element is ignored.
        XML_SetCommentHandler(parser, [](void* self, auto...) { from(self).awaits_text_ = nullptr; });
        XML_SetProcessingInstructionHandler(parser, [](void* self, auto...) { from(self).awaits_text_ = nullptr; });
    }

    Result<std::vector<FeedItem>> read(std::string_view document) &&
    {
        TRY(parse(parser_.get(), document));
        return std::move(items_);
    }

private:
    static ItemReader& from(void* user_data) { return *static_cast<ItemReader*>(user_data); }

    void open(std::string_view name, XML_Char const** attributes)
    {
        // Read before the new entry is pushed, since back() would then be the element itself.
        auto const parent = open_.empty() ? std::nullopt : open_.back();
        open_.emplace_back();
        // The namespace of an item doesn't matter. A nested item gets its own place in the result
        // and is also recorded as a child of the outer one, which is why the stack holds an index
        // for each level.
        if (local_name(name) == "item") {
            open_.back() = items_.size();
            items_.emplace_back();
        }
        // Only this method makes the vectors grow, and it sets the pointer anew each time, so the
        // pointer never outlives a reallocation.
        awaits_text_ = parent ? &items_[*parent].emplace_back(element_of(name, attributes)) : nullptr;
    }

    void close()
    {
        open_.pop_back();
        // The parent's text isn't resumed: "a", a child element and "c" give just "a".
        awaits_text_ = nullptr;
    }

    void add_text(std::string_view piece)
    {
        if (!awaits_text_)
            return;
        // Expat may deliver one text in several pieces, so they are joined. An element without any
        // character data keeps no text at all, rather than an empty one.
        auto& text = awaits_text_->text;
        (text ? *text : text.emplace()) += piece;
    }

    Parser parser_{XML_ParserCreateNS("UTF-8", namespace_separator), XML_ParserFree};
    std::vector<FeedItem> items_;
    std::vector<std::optional<std::size_t>> open_; ///< For each open element, its index if it is an item.
    FeedElement* awaits_text_ = nullptr;
};

} // namespace

std::optional<std::string> FeedElement::attribute(std::string_view wanted) const
{
    for (auto const& [attribute_name, value] : attributes)
        if (attribute_name == wanted)
            return value;
    return std::nullopt;
}

Result<std::vector<FeedItem>> read_feed_items(std::string_view document)
{
    TRY(Screening().check(document));
    return ItemReader().read(document);
}

} // namespace updater
