/*
 * Translates between popup rows and the choices behind them, with row_of built on choice_at so
 * that both follow one row order.
 */
#include "app/products/sc2/composer/popup_model.h"

#include "system/overloaded.h"

namespace app {

Choice ComposerPopupModel::choice_at(std::size_t row) const
{
    // The direct key's row comes after the entries, so `row` must be below row_count().
    if (row >= entries.size())
        return *direct_key;
    return std::visit(Overloaded{
                          [](ChannelCandidate const& channel) -> Choice { return channel.key; },
                          [](PersonCompletion const& person) -> Choice { return person.addressee; },
                      },
                      entries[row]);
}

std::optional<std::size_t> ComposerPopupModel::row_of(Choice const& choice) const
{
    for (std::size_t row = 0; row < row_count(); ++row)
        if (choice_at(row) == choice)
            return row;
    return std::nullopt;
}

} // namespace app
