/*
 * Compares, rates and joins texts, mostly for messages. To rate two names they are cut into
 * upper-case words, then compared once as joined letters and once word by word, and the better
 * score counts. isLike asks whether that score is above 0, while listChoices sorts by it and hands
 * the result to listNames, which merges repeats and limits the length.
 */
#include "files/Text.h"

#include <time.h>

#include <algorithm>
#include <cctype>
#include <functional>
#include <numeric>
#include <unordered_map>
#include <utility>

namespace {

unsigned char upper(unsigned char c) { return c >= 'a' && c <= 'z' ? c - 'a' + 'A' : c; }

// "finCount" and "FIN_COUNT" both are "FIN" and "COUNT".
std::vector<std::string> wordsOf(std::string_view name) {
  std::vector<std::string> words;
  bool isInWord = false;
  char before = ' ';
  for (const char c : name) {
    // Bytes from 0x80 on count as letters, so that a UTF-8 character is not torn apart. The cast
    // is needed because isalnum is undefined for negative values.
    const bool isPart = static_cast<unsigned char>(c) >= 0x80 || std::isalnum(static_cast<unsigned char>(c));
    // A run of capitals stays together: "finCount" gives two words, but "FINCount" only the one
    // "FINCOUNT".
    const bool isCapital = c >= 'A' && c <= 'Z' && !(before >= 'A' && before <= 'Z');
    if (isPart && (!isInWord || isCapital)) words.emplace_back();
    if (isPart) words.back() += static_cast<char>(upper(static_cast<unsigned char>(c)));
    isInWord = isPart;
    before = c;
  }
  return words;
}

// "FIN" and "FINS", "TEMP" and "TEMPERATURE", but not "X" and "XY".
bool isSameWord(std::string_view a, std::string_view b) {
  constexpr std::size_t shortest = 3;
  return a == b || (std::min(a.size(), b.size()) >= shortest && (a.starts_with(b) || b.starts_with(a)));
}

// How many letters have to be changed, added or left out to make one of the other.
std::size_t countEdits(std::string_view a, std::string_view b) {
  // One row of the table of edit distances: before round i, edits[j] is the cost of turning the
  // first i letters of a into the first j of b. "FIN" and "FAN" end at 1.
  std::vector<std::size_t> edits(b.size() + 1);
  std::iota(edits.begin(), edits.end(), 0);
  for (std::size_t i = 0; i < a.size(); ++i) {
    std::size_t diagonal = std::exchange(edits[0], i + 1);
    for (std::size_t j = 0; j < b.size(); ++j) {
      const std::size_t changed = diagonal + (a[i] != b[j]);
      // Kept before it is overwritten: it is the value above for this column and the diagonal for
      // the next.
      diagonal = edits[j + 1];
      edits[j + 1] = std::min({changed, diagonal + 1, edits[j] + 1});
    }
  }
  return edits.back();
}

// From 0 to 1, which is for all the same letters; 0 also where nobody would take one for the other.
double likenessOf(const std::vector<std::string>& a, const std::vector<std::string>& b) {
  const auto join = [](const auto& words) { return std::accumulate(words.begin(), words.end(), std::string()); };
  const std::string letters = join(a), others = join(b);
  const auto longest = static_cast<double>(std::max(letters.size(), others.size()));
  if (longest == 0) return 0;
  const double byLetters = 1 - static_cast<double>(countEdits(letters, others)) / longest;
  const auto common = static_cast<double>(std::ranges::count_if(a, [&](const std::string& word) {
    return std::ranges::any_of(b, [&](const std::string& other) { return isSameWord(word, other); });
  }));
  // The mean of the shares that each side has in common: "FIN COUNT" and "FINS" share one word,
  // which gives (1/2 + 1/1) / 2 = 0.75.
  const double byWords = (common / static_cast<double>(a.size()) + common / static_cast<double>(b.size())) / 2;
  constexpr double leastLetters = 0.65, leastWords = 0.4;
  // A score below its threshold drops to 0 instead of counting a little, which is what lets isLike
  // test for more than 0.
  return std::max(byLetters < leastLetters ? 0 : byLetters, byWords < leastWords ? 0 : byWords);
}

}  // namespace

int compareNoCase(std::string_view a, std::string_view b) {
  const auto order = std::lexicographical_compare_three_way(
      a.begin(), a.end(), b.begin(), b.end(), [](char left, char right) { return upper(left) <=> upper(right); });
  return order < 0 ? -1 : order > 0;
}

std::string& toUpperInPlace(std::string& text) {
  std::transform(text.begin(), text.end(), text.begin(), upper);
  return text;
}

// For a text of blanks alone npos + 1 wraps round to 0, and the result is empty.
std::string_view trimTrailingBlanks(std::string_view text) { return text.substr(0, text.find_last_not_of(' ') + 1); }

std::vector<std::string> eachOnce(const std::vector<std::string>& texts) {
  std::unordered_map<std::string_view, std::size_t> counts;
  for (const std::string& text : texts) ++counts[text];
  std::vector<std::string> once;
  for (const std::string& text : texts) {
    // The first occurrence takes the whole count and leaves 0, so later ones are passed over: "a",
    // "b", "a" becomes "2 x a", "b".
    const std::size_t count = std::exchange(counts[text], 0);
    if (count > 0) once.push_back(count == 1 ? text : std::to_string(count) + " x " + text);
  }
  return once;
}

std::string listNames(const std::vector<std::string>& names, std::size_t lineLength) {
  std::string list;
  for (const std::string& name : eachOnce(names)) {
    // The 2 is for the comma and blank. The closing ", ..." is not counted in the length.
    if (!list.empty() && list.size() + 2 + name.size() > lineLength) return list + ", ...";
    list.append(list.empty() ? "" : ", ").append(name);
  }
  return list;
}

bool isLike(std::string_view name, std::string_view other) { return likenessOf(wordsOf(name), wordsOf(other)) > 0; }

std::string listChoices(std::string_view text, std::vector<std::string> choices,
                        const std::function<std::string(const std::string& choice)>& describe, std::size_t lineLength) {
  using Rated = std::pair<double, std::string>;
  const std::vector<std::string> words = wordsOf(text);
  std::vector<Rated> rated;
  // The choice is still whole while it is rated, as the move happens inside emplace_back.
  for (std::string& choice : choices) rated.emplace_back(likenessOf(words, wordsOf(choice)), std::move(choice));
  // Stable, so that equally like choices, and those with 0, keep the caller's order.
  std::ranges::stable_sort(rated, std::greater(), &Rated::first);
  constexpr std::size_t mostDescribed = 5;
  for (std::size_t i = 0; i < rated.size(); ++i) {
    auto& [likeness, choice] = rated[i];
    const std::string more = likeness > 0 && i < mostDescribed && describe ? describe(choice) : std::string();
    // The strings of choices were all moved into rated, so its places can be filled again by rank.
    choices[i] = more.empty() ? std::move(choice) : choice + " (" + more + ')';
  }
  return listNames(choices, lineLength);
}

std::string currentDateTimeString() {
  const time_t now = time(nullptr);
  tm local{};
  localtime_r(&now, &local);
  char text[32];
  return {text, strftime(text, sizeof text, "%Y-%m-%d %H:%M", &local)};
}
