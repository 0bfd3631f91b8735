#include "engine/inside/direction.h"

#include <glib.h>

#include <algorithm>

#include "engine/utf16.h"

namespace engine {
namespace {

constexpr std::string_view rightwardMark = "\u200e", leftwardMark = "\u200f", unbreakable = "\u00a0";
static_assert(rightwardMark.size() == leftwardMark.size());

bool leftwardLanguage = false;

// The weight of a Chinese or Japanese character. It stands for a word: otherwise a long Arabic name would
// decide the direction of a short sentence.
constexpr size_t lettersOfWord = 5;

struct Letters {
  size_t rightward = 0, leftward = 0;
  friend bool operator==(const Letters&, const Letters&) = default;
};

Letters lettersOf(std::string_view text) {
  Letters letters;
  for (size_t at = 0; at < text.size(); at = characterAfter(text, at)) {
    const auto letter = g_utf8_get_char_validated(text.data() + at, gssize(text.size() - at));
    if (!g_unichar_validate(letter) || !g_unichar_isalpha(letter)) continue;
    const auto script = g_unichar_get_script(letter);
    if (script == G_UNICODE_SCRIPT_ARABIC || script == G_UNICODE_SCRIPT_HEBREW)
      ++letters.leftward;
    else
      letters.rightward += g_unichar_iswide(letter) ? lettersOfWord : 1;
  }
  return letters;
}

bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isIn(std::string_view characters, char c) { return characters.find(c) != characters.npos; }

// Where the number with its first digit at `digit` begins: at its sign, if it has one. A no-break space may
// stand between the two.
size_t beginningOf(std::string_view line, size_t digit) {
  auto before = line.substr(0, digit);
  if (before.ends_with(unbreakable)) before.remove_suffix(unbreakable.size());
  return !before.empty() && isIn("+-#$", before.back()) ? before.size() - 1 : digit;
}

// Marks numbers with a sign or a percent sign, as "-15", "2.5%" and "4,600+460", to run from left to right.
// In a line that runs from right to left, the next plain number needs a mark, too: otherwise both would be
// drawn as one, as in "+20%, 1 day".
void markNumbers(std::string_view line, size_t start, bool leftward, std::vector<Directed::Mark>& marks) {
  size_t last = line.npos;  // where the last number with a sign ends
  for (size_t at = 0; at < line.size(); ++at) {
    if (!isDigit(line[at])) continue;
    const size_t from = beginningOf(line, at);
    while (at < line.size() && (isDigit(line[at]) || isIn(".,:/+-%", line[at]))) ++at;
    if (line.substr(from, at - from).find_first_of("+-#$%") != line.npos) {
      marks.push_back({start + from, false});
      last = at;
    } else if (leftward && last < from && lettersOf(line.substr(last, from - last)) == Letters()) {
      marks.push_back({start + from, true});
      last = line.npos;
    }
  }
}

}  // namespace

void setLeftward(bool language) { leftwardLanguage = language; }

bool isLeftward(std::string_view text) {
  const auto letters = lettersOf(text.substr(0, text.find('\n')));
  return letters.leftward > (leftwardLanguage ? 0 : letters.rightward);
}

size_t Directed::marksBefore(size_t byte) const {
  return size_t(std::ranges::upper_bound(marks, byte, {}, &Mark::before) - marks.begin());
}
size_t Directed::placeOf(size_t byte) const { return byte + marksBefore(byte) * rightwardMark.size(); }

namespace {

Directed directed(Marked marked, bool isPage) {
  Directed result;
  const std::string whole = std::exchange(marked.text, {});
  bool leftward = leftwardLanguage;
  if (lettersOf(whole).leftward > 0 || (isPage && leftward))
    for (size_t start = 0; start <= whole.size();) {
      const auto line = std::string_view(whole).substr(start, whole.find('\n', start) - start);
      if (!isPage || lettersOf(line) != Letters()) leftward = isLeftward(line);
      result.marks.push_back({start, leftward});
      markNumbers(line, start, leftward, result.marks);
      start += line.size() + 1;
    }
  size_t at = 0;
  for (const auto& mark : result.marks) {
    marked.text.append(whole, at, mark.before - at).append(mark.leftward ? leftwardMark : rightwardMark);
    at = mark.before;
  }
  marked.text.append(whole, at);
  for (auto& part : marked.parts) part = {result.placeOf(part.from), result.placeOf(part.to), part.colour};
  result.marked = std::move(marked);
  return result;
}

}  // namespace

Directed directed(Marked marked) { return directed(std::move(marked), false); }
Directed directedPage(const std::string& text) { return directed({text, {}}, true); }

}  // namespace engine
