#pragma once

#include "base/Json.h"
#include "tables/Parameters.h"

namespace tables {

// Reads one table from its file. One that is missing or faulty stays empty, and is noted among the problems.
struct TableLoader {
    template <class T>
    void operator()(T& table, const std::string& key) const {
        if (!Read(&table, Values<T>::type, key)) table = {};
    }
    bool Read(void* table, const ValueType& type, const std::string& key) const;

    const TableSource& source;
    std::vector<std::string>& problems;
};

// The readers of all rows take half a minute to compile: hence four sources, which the build keeps apart.
void ReadClubTables(Parameters& tables, const TableLoader& load);
void ReadSquadTables(Parameters& tables, const TableLoader& load);
void ReadCompetitionTables(Parameters& tables, const TableLoader& load);
void ReadEconomyTables(Parameters& tables, const TableLoader& load);

}  // namespace tables
