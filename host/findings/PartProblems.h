// What is wrong with the values of a part, in words: the library tells it by numbers.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class GOGenericObject;
class PRJTransfObj;
class Project;
struct ZYNDoubleBox;

// All that is wrong with the part, separated by commas; empty for a sound one.
std::string problemsOf(const GOGenericObject& part);
// False for a part that stands in the model with its problem, such as an opening without a size.
bool cannotBeBuilt(PRJTransfObj& object);
bool opensNothing(PRJTransfObj& object);  // a hole that lies outside its block
bool isOutside(const ZYNDoubleBox& box, const ZYNDoubleBox& domain);
// A sentence for each part that cannot be built, and for each hole that opens nothing.
std::vector<std::string> findImpossible(Project& project);
// Of a message about smart parts; empty for a number that has no text here.
std::string_view partMessageText(unsigned severity, unsigned number);
