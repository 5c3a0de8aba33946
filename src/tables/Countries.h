#pragma once

#include "base/Describe.h"
#include "tables/Names.h"

#include <vector>

namespace tables {

struct Country {
    std::string name;
    int id = 0;
    bool UserCanSelect = false;
    std::string alias, region, region_code;
    std::vector<std::string> names;  // Whose names its footballers have: lists of the table "names".

    void Describe(auto& d) {
        d("name", name)("id", id)("UserCanSelect", UserCanSelect)("alias", alias)("region", region);
        d("region_code", region_code)("names", names);
    }
};

struct CountriesParams {
    std::vector<Country> Countries;

    const Country* GetCountryById(int id) const;
    const Country* GetCountryByRegionCode(std::string_view code) const;
    int GetCountryIdByRegionCode(std::string_view code, bool canSelectOnly = false) const;  // -1 for none.

    void Describe(auto& d) { d("Countries", Countries); }
};

// What footballers of one language or region are called, and how they look.
struct NameList {
    std::string Id;
    std::vector<vamra::RaceType> Races;
    std::vector<std::string> First, Last;

    void Describe(auto& d) { d("Id", Id)("Races", Races)("First", First)("Last", Last); }
};
struct NamesParams {
    std::vector<NameList> Lists;
    std::vector<std::string> Clubs;  // "{0} United": bots' clubs, from a place.
    std::vector<std::string> Places;

    const NameList* GetList(std::string_view id) const;

    void Describe(auto& d) { d("Lists", Lists)("Clubs", Clubs)("Places", Places); }
};

}  // namespace tables
