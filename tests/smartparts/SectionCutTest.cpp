/*
 * Checks how cutIntoSections() divides a square of 10 by 10 around holes. One test compares a few
 * layouts with lists written out by hand; the other makes random holes and probes the middle of
 * each unit cell against a simple rule: the last hole over a place decides.
 */
#include <gtest/gtest.h>

#include <random>
#include <sstream>

#include "smartparts/SectionCut.h"

namespace {

// Writes a section as its x range and y range, with fill and band left out where they are 0.
std::vector<std::string> cut(const std::vector<HoleCut>& holes) {
  std::vector<std::string> texts;
  for (const auto& [low, high, fill, band] : cutIntoSections({0, 0}, {10, 10}, holes)) {
    std::ostringstream text;
    text << low[0] << ".." << high[0] << ' ' << low[1] << ".." << high[1];
    if (fill != 0) text << " fill " << fill;
    if (band != 0) text << " band " << band;
    texts.push_back(text.str());
  }
  return texts;
}

TEST(SectionCut, LeavesFewLongPiecesAroundTheHoles) {
  const double wrong = std::nan("");
  // A strip of 0.0001 below a hole is dropped, and so is a hole 0.0005 high. Holes with a size or
  // place that is no number are ignored. In the last case the open hole takes 4..6 from the filled
  // one, which keeps 0..4.
  const struct {
    const char* what;
    std::vector<HoleCut> holes;
    std::vector<std::string> sections;
  } cases[] = {
      {"none", {}, {"0..10 0..10"}},
      {"in the middle", {{{4, 4}, {2, 2}, 0}}, {"0..10 0..4", "0..4 4..6", "6..10 4..6", "0..10 6..10"}},
      {"one above the other",
       {{{4, 1}, {2, 2}, 0}, {{4, 5}, {2, 2}, 0}},
       {"0..4 0..10 band 1", "4..6 0..1 band 2", "4..6 3..5 band 2", "4..6 7..10 band 2", "6..10 0..10 band 3"}},
      {"at the edge", {{{0, 0.0001}, {10, 5}, 0}}, {"0..10 5.0001..10 band 1"}},
      {"too small", {{{4, 4}, {2, 0.0005}, 0}}, {"0..10 0..10"}},
      {"outside", {{{11, 4}, {2, 2}, 0}, {{-4, 4}, {2, 2}, 1}}, {"0..10 0..10 band 1"}},
      {"nowhere", {{{wrong, 4}, {2, 2}, 1}, {{4, 4}, {wrong, 2}, 1}}, {"0..10 0..10 band 1"}},
      {"the last one wins", {{{0, 0}, {6, 10}, 7}, {{4, 0}, {6, 10}, 0}}, {"0..4 0..10 fill 7"}}};
  for (const auto& [what, holes, sections] : cases) {
    EXPECT_EQ(cut(holes), sections) << what;
  }
}

TEST(SectionCut, CoversEveryPlaceOnceAndNoOpenHole) {
  std::minstd_rand random(1);
  const auto below = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
  for (int round = 0; round < 300; ++round) {
    std::vector<HoleCut> holes;
    for (int i = 0; i < 1 + below(8); ++i) {
      // Corners are whole numbers from -2 to 11 and sizes from 1 to 5, so no edge meets a probe at
      // a half, and holes may stick out of the square.
      const auto at = [&] { return below(14) - 2.; };
      const auto size = [&] { return 1. + below(5); };
      // Either open or filled with i + 1, which tells the holes apart.
      holes.push_back({{at(), at()}, {size(), size()}, below(2) * (i + 1)});
    }
    const std::vector<Section> sections = cutIntoSections({0, 0}, {10, 10}, holes);
    for (double x = 0.5; x < 10; ++x) {
      for (double y = 0.5; y < 10; ++y) {
        const auto isIn = [&](const auto& low, const auto& high) {
          return low[0] < x && x < high[0] && low[1] < y && y < high[1];
        };
        int expected = 0;  // solid
        for (const HoleCut& hole : holes) {
          const std::array<double, 2> high{hole.low[0] + hole.size[0], hole.low[1] + hole.size[1]};
          if (isIn(hole.low, high)) expected = hole.fill == 0 ? -1 : hole.fill;
        }
        std::vector<int> found;
        for (const Section& section : sections) {
          if (isIn(section.low, section.high)) found.push_back(section.fill);
        }
        // The whole list is compared, so a place covered twice fails too.
        ASSERT_EQ(found, expected < 0 ? std::vector<int>() : std::vector{expected}) << round << ' ' << x << ' ' << y;
      }
    }
  }
}

}  // namespace
