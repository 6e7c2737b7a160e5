/*
 * Both functions walk node trees breadth first and leave one note for the script's user. A failed
 * path is first checked for a miscount, then compared with the end of each node's path, and goes
 * on to the search by name when neither explains it.
 */
#include "zynscriptmodel/NodeNames.h"

#include <algorithm>
#include <iterator>
#include <unordered_set>
#include <vector>

#include "files/Text.h"
#include "zynscript/Command.h"

namespace zynscriptmodel {

void noteNoneNamed(const std::string& kind, const std::string& name, const zyncoreinterface::Nodes& tops) {
  constexpr std::size_t most = 1000, lineLength = 100;  // the upper ones, where a model is large
  std::vector<const zynguinodes::GuiNode*> nodes(tops.begin(), tops.end());
  std::vector<std::string> names;
  std::unordered_set<std::string> known;
  for (std::size_t i = 0; i < std::min(nodes.size(), most); ++i) {
    if (const std::string other = nodes[i]->getNodeName(); known.insert(other).second) names.push_back(other);
    // Appending may move the vector's storage, hence the index in place of iterators. One node's
    // children can take the list past 1000, but the loop still stops there.
    if (nodes.size() < most) std::ranges::copy(nodes[i]->getChildren(), std::back_inserter(nodes));
  }
  const std::string others = listChoices(name, std::move(names), {}, lineLength);
  zynscript::note("no " + kind + " is named \"" + name + '"' + (others.empty() ? "" : ", only " + others));
}

void noteNoneAt(const std::string& kind, const zynscript::NodePath& path, std::string_view elementName,
                std::string_view stepName, const zyncoreinterface::Nodes& tops) {
  if (path.noteMiscount({tops.begin(), tops.end()})) return;
  std::vector<const zynguinodes::GuiNode*> nodes(tops.begin(), tops.end());
  // No bound here, so a match at any depth is found, the one nearest the top first.
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    if (path.isEndOf(*nodes[i])) {
      return zynscript::note("name the whole path, as in " +
                             zynscript::NodePath(nodes[i]).asText(elementName, stepName));
    }
    std::ranges::copy(nodes[i]->getChildren(), std::back_inserter(nodes));
  }
  noteNoneNamed(kind, path.getLastName(), tops);
}

}  // namespace zynscriptmodel
