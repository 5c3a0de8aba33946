/*
 * Finds countries and name lists by key. The lookups hand back a row pointer that may be null, so
 * callers must check it before use.
 */
#include "tables/Countries.h"

#include "tables/Rows.h"

namespace tables {

const Country* CountriesParams::GetCountryById(int id) const { return FindRow(Countries, &Country::id, id); }

const Country* CountriesParams::GetCountryByRegionCode(std::string_view code) const {
    return FindRow(Countries, &Country::region_code, code);
}

// With `canSelectOnly`, a known country whose `UserCanSelect` is off gives -1 too, just like an
// unknown code.
int CountriesParams::GetCountryIdByRegionCode(std::string_view code, bool canSelectOnly) const {
    const Country* country = GetCountryByRegionCode(code);
    return country && (country->UserCanSelect || !canSelectOnly) ? country->id : -1;
}

const NameList* NamesParams::GetList(std::string_view id) const { return FindRow(Lists, &NameList::Id, id); }

}  // namespace tables
