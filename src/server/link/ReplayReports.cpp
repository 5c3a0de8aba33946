#include "server/link/ReplayReports.h"

#include "base/Files.h"
#include "base/Hash.h"
#include "base/Log.h"
#include "base/Namespaces.h"
#include "base/Text.h"

#include <charconv>
#include <map>

namespace server {

namespace {
constexpr size_t LARGEST_REPLAY = 256 << 10, LONGEST_REPORT_FIELD = 4096;
constexpr int64_t REPORTS_KEPT = 100;

std::string Unescaped(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = 0;
        const char* digits = text.data() + i + 1;
        if (text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            plain += static_cast<char>(byte);
            i += 2;
        } else {
            plain += text[i] == '+' ? ' ' : text[i];
        }
    }
    return plain;
}

// Whoever reads the report in a terminal sees one line for each field, and no control codes.
std::string ReportLine(std::string_view name, std::string value) {
    value.resize(std::min(value.size(), LONGEST_REPORT_FIELD));
    for (char& sign : value)
        if (static_cast<unsigned char>(sign) < ' ' || sign == 0x7f) sign = ' ';
    return Format("{0}: {1}\n", name, value);
}

int64_t NextReportNumber(const std::filesystem::path& folder) {
    int64_t last = 0;
    std::error_code noFolderYet;
    for (const auto& file : std::filesystem::directory_iterator(folder, noFolderYet))
        last = std::max(last, ReadInteger(file.path().stem().string()).value_or(0));
    return last + 1;
}
}  // namespace

std::string TakeReplayReport(const std::filesystem::path& serverFolder, std::string_view form) try {
    std::map<std::string, std::string> fields;
    for (const std::string_view field : Split(form, '&'))
        if (const size_t equals = field.find('='); equals != field.npos)
            fields[Unescaped(field.substr(0, equals))] = Unescaped(field.substr(equals + 1));
    const auto replay = FromBase64(fields["content"]), time = FromBase64(fields["time"]),
               words = FromBase64(fields["descr"]);
    if (!replay || replay->empty() || !time || !words) return "ERROR: no report";
    if (replay->size() > LARGEST_REPLAY) return "ERROR: too large";

    const std::filesystem::path folder = serverFolder / "reports";
    const int64_t number = NextReportNumber(folder);
    ReplaceFile(folder / (ToText(number) + ".replay"), *replay);
    ReplaceFile(folder / (ToText(number) + ".txt"), ReportLine("name", fields["filename"]) +
                                                        ReportLine("user", fields["user_id"]) +
                                                        ReportLine("platform", fields["platform"]) +
                                                        ReportLine("when", *time) + ReportLine("what", *words));
    for (const char* ending : {".replay", ".txt"})
        std::filesystem::remove(folder / (ToText(number - REPORTS_KEPT) + ending));
    return "OK " + ToText(number);
} catch (const std::exception&) {
    LogException("keeping a report");
    return "ERROR: not stored";
}

}  // namespace server
