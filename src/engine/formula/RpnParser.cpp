/*
 * Turns a formula's text into steps that a stack can evaluate. Spaces are removed and leading
 * signs completed, then the text is cut into tokens, whose operands are resolved against the
 * vocabulary at once. rpnTransform puts operators behind their operands, and checkEvaluation runs
 * through the result without calculating. Every failure is thrown as a runtime_error, so a faulty
 * formula is noticed at loading.
 */
#include "engine/formula/RpnParser.h"

#include "base/Text.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>

namespace engine::RpnParser {
namespace {

// An operator, or an operand with the steps that give its value: a function's arguments come before its call.
struct Token {
    // Null marks an operand; operand is then filled.
    const RpnOperator* rpnOperator = nullptr;
    std::vector<RpnItem> operand;
};

[[noreturn]] void fail(const std::string& message) { throw std::runtime_error(message); }

bool isDigit(char c) { return c >= '0' && c <= '9'; }

bool isSeparator(char c) { return std::string_view("+-*^()|/&#").find(c) != std::string_view::npos; }

// While a square bracket is open, separators belong to the arguments and do not end the word.
bool isSquareBracketsEquals(std::string_view word) {
    return std::ranges::count(word, '[') == std::ranges::count(word, ']');
}

bool isOperator(const Token& token, std::string_view symbol) {
    return token.rpnOperator && token.rpnOperator->symbol == symbol;
}

double parseNumber(std::string_view word) {
    const auto number = base::ReadNumber(word);
    if (!number) fail("Malformed number " + std::string(word));
    return *number;
}

// A sign at the beginning or after a bracket becomes a subtraction: -x is 0-x.
std::string addZeros(std::string_view formula) {
    std::string result;
    for (const char c : formula) {
        // "(-3)" becomes "(0-3)". Behind another operator nothing is inserted, so "2*-3" is
        // refused later for too few values.
        if ((c == '-' || c == '+') && (result.empty() || result.back() == '(')) result += '0';
        result += c;
    }
    return result;
}

// "$Ball.Dist" is another way to write "?Dist[$Ball]".
std::string makeCorrectOrder(std::string word) {
    const auto functionHasIncorrectOrder = [&word] {
        const size_t open = word.find('[');
        const size_t close = word.rfind(']');
        // Only a dot before the first [ and behind the last ] counts, so dots inside arguments
        // stay. The rewritten word ends in ], hence one round is enough.
        for (size_t dot = word.find('.'); dot != word.npos; dot = word.find('.', dot + 1))
            if (dot < open && (close == word.npos || dot > close)) return true;
        return false;
    };
    while (functionHasIncorrectOrder()) {
        const size_t dot = word.find('.');
        word = "?" + word.substr(dot + 1) + "[" + word.substr(0, dot) + "]";
    }
    return word;
}

// Behind the bracket that closes the first one.
size_t getEndOfFunc(std::string_view arguments, size_t begin) {
    int depth = 0;
    for (size_t i = begin; i < arguments.size(); ++i) {
        if (arguments[i] == '[') ++depth;
        if (arguments[i] == ']' && --depth == 0) return i + 1;
    }
    fail("Function without closed square brackets: " + std::string(arguments.substr(begin)));
}

std::vector<std::string> splitArguments(std::string_view arguments) {
    std::vector<std::string> result;
    for (size_t begin = 0; begin < arguments.size();) {
        // A nested call is taken whole, so its commas do not split: "?F[$A,1],2" gives "?F[$A,1]"
        // and "2".
        const size_t end = arguments[begin] == '?' ? getEndOfFunc(arguments, begin)
                                                   : std::min(arguments.find(',', begin), arguments.size());
        result.emplace_back(arguments.substr(begin, end - begin));
        // Skips the comma. Two commas in a row leave an empty argument, which parseOperand
        // refuses.
        begin = end + 1;
    }
    return result;
}

// Declared early because arguments may be calls themselves, and the two functions call each other.
std::vector<RpnItem> parseOperand(const std::string& word, const FormulaVocabulary& vocabulary);

std::vector<RpnItem> parseFunction(const std::string& word, const FormulaVocabulary& vocabulary) {
    const size_t open = word.find('[');
    if (open == word.npos) fail("Function without square brackets: " + word);

    // The name lies between "?" and "[". The maximum keeps the length from wrapping around when
    // the word begins with "[".
    const std::string name = word.substr(1, std::max<size_t>(open, 1) - 1);
    const auto function = vocabulary.functions.find(name);
    if (function == vocabulary.functions.end()) fail("Unknown function name " + name);

    std::vector<RpnItem> items;
    // The last character is taken for the closing bracket and dropped: "?F[a,b]" leaves "a,b".
    const std::string_view arguments = std::string_view(word).substr(open + 1, word.size() - open - 2);
    if (arguments.empty()) {
        // Empty brackets still pass one value, so that functions can read their first argument
        // without a check.
        items.emplace_back(std::monostate());
        items.emplace_back(FunctionCall{function->second, 1});
        return items;
    }
    const auto words = splitArguments(base::Trim(arguments));
    for (const std::string& argument : words)
        std::ranges::move(parseOperand(argument, vocabulary), std::back_inserter(items));
    // Each argument leaves exactly one value on the stack, so the number of words is the number of
    // values to take.
    items.emplace_back(FunctionCall{function->second, words.size()});
    return items;
}

std::vector<RpnItem> parseOperand(const std::string& word, const FormulaVocabulary& vocabulary) {
    if (word.empty()) fail("Empty argument");
    if (isDigit(word[0])) return {parseNumber(word)};
    if (word[0] == '?' || word.find_first_of(".[]") != word.npos)
        return parseFunction(makeCorrectOrder(word), vocabulary);
    // A word without a mark is a text. Whether it is meaningful is left to the function that
    // receives it.
    if (word[0] != '$') return {word};

    const auto variable = vocabulary.variables.find(word.substr(1));
    if (variable == vocabulary.variables.end()) fail("Unknown variable " + word.substr(1));
    return {variable->second};
}

// Symbols that are no separators ("%", "<", "," ...) only end a word by completing an operator.
std::string readWord(const std::string& formula, size_t& position) {
    std::string word;
    while (position < formula.size()) {
        if (!word.empty() && isSeparator(formula[position]) && isSquareBracketsEquals(word)) break;
        word += formula[position++];
        // Stops at the first operator, whatever follows. Outside square brackets a text must
        // therefore not begin with an operator's name in any letter case: "Minute" would be cut
        // behind "Min".
        if (findOperator(word)) break;
    }
    return word;
}

std::vector<Token> parseExpToArray(const std::string& formula, const FormulaVocabulary& vocabulary) {
    std::vector<Token> tokens;
    for (size_t position = 0; position < formula.size();) {
        // Commas merely part the operands of operators such as max(1,2); the order of the values
        // is enough.
        if (formula[position] == ',') {
            ++position;
            continue;
        }
        if (isDigit(formula[position])) {
            const size_t end = std::min(formula.find_first_not_of("0123456789.", position), formula.size());
            tokens.push_back({nullptr, {parseNumber(formula.substr(position, end - position))}});
            position = end;
            continue;
        }
        const std::string word = readWord(formula, position);
        if (const RpnOperator* rpnOperator = findOperator(word))
            tokens.push_back({rpnOperator, {}});
        else
            tokens.push_back({nullptr, parseOperand(word, vocabulary)});
    }
    return tokens;
}

// At equal priority a LEFT operator waits until the earlier one is put out: 8-3-2 is (8-3)-2, so
// 3. A RIGHT one goes on top: 2^3^2 is 2^(3^2), so 512. An open bracket has priority 0 and lets
// all others on it.
bool mayBePushed(const RpnOperator& rpnOperator, const std::vector<const RpnOperator*>& stack) {
    if (stack.empty()) return true;
    return rpnOperator.direct == OperatorDirection::LEFT ? stack.back()->prior < rpnOperator.prior
                                                         : stack.back()->prior <= rpnOperator.prior;
}

// Operands go straight to the output, and operators wait on the stack until nothing that binds
// tighter can follow: 1+2*3 becomes 1 2 3 * +.
std::vector<RpnItem> rpnTransform(std::vector<Token> tokens) {
    std::vector<RpnItem> output;
    std::vector<const RpnOperator*> stack;
    const auto popToOutput = [&] {
        output.emplace_back(stack.back());
        stack.pop_back();
    };

    for (Token& token : tokens) {
        if (!token.rpnOperator) {
            std::ranges::move(token.operand, std::back_inserter(output));
        } else if (isOperator(token, "(")) {
            stack.push_back(token.rpnOperator);
        } else if (isOperator(token, ")")) {
            while (!stack.empty() && stack.back()->func) popToOutput();
            if (!stack.empty()) stack.pop_back();
            // A named operator before the bracket now has its operands complete: max(1,2)*3
            // becomes 1 2 max 3 *.
            if (!stack.empty() && stack.back()->direct == OperatorDirection::RIGHT) popToOutput();
        } else {
            while (!mayBePushed(*token.rpnOperator, stack)) popToOutput();
            stack.push_back(token.rpnOperator);
        }
    }
    while (!stack.empty()) {
        // Equal counts do not prove the right order, so a bracket can be left here. It has no
        // function to call and must not reach the output.
        if (stack.back()->func)
            popToOutput();
        else
            stack.pop_back();
    }
    return output;
}

// Finds what would fail at every evaluation, and how many values are held at one time.
void checkEvaluation(const std::vector<RpnItem>& items) {
    std::vector<const std::string*> values;  // The text of each value, if it is known to be one.
    for (const RpnItem& item : items) {
        if (const auto* rpnOperator = std::get_if<const RpnOperator*>(&item)) {
            for (size_t i = 0; i < (*rpnOperator)->argCount; ++i) {
                if (values.empty()) fail("Operator " + std::string((*rpnOperator)->symbol) + " has too few values");
                // Only literal texts can be judged now; what a variable or a call gives is known
                // at evaluation. So "2*Left" fails at loading.
                if (values.back() && !base::ReadNumber(*values.back()))
                    fail("Double expected because there are math operators");
                values.pop_back();
            }
        } else if (const auto* call = std::get_if<FunctionCall>(&item)) {
            // Can not go below zero, as the call's arguments were put directly before it.
            values.resize(values.size() - call->argumentCount);
        }
        values.push_back(std::get_if<std::string>(&item));
        // Formula::calculate writes into an array of this size without checking, so this limit is
        // what protects it.
        if (values.size() > MAX_VALUES)
            fail("Formula holds more than " + std::to_string(MAX_VALUES) + " values at one time");
    }
}

}  // namespace

std::vector<RpnItem> parseFormula(std::string formula, const FormulaVocabulary& vocabulary) {
    if (formula.empty()) fail("Formula can not be empty");
    // Done before anything is cut, so texts and names can not contain spaces either.
    std::erase(formula, ' ');

    std::vector<Token> tokens = parseExpToArray(addZeros(formula), vocabulary);
    const auto count = [&](std::string_view bracket) {
        return std::ranges::count_if(tokens, [&](const Token& token) { return isOperator(token, bracket); });
    };
    if (count("(") != count(")")) fail("Formula can not be empty: as many ( as ) expected");

    std::vector<RpnItem> items = rpnTransform(std::move(tokens));
    // Reached by formulas such as "()" or one of spaces alone. Formula relies on at least one
    // item, both for its result and in isText.
    if (items.empty()) fail("Formula has no items");
    checkEvaluation(items);
    return items;
}

}  // namespace engine::RpnParser
