// What a thing of the project uses: the attributes and groups that hang on it, and those that it names beside them, as
// a source does the transients of its options.
#pragma once

#include <vector>

class PRJEntity;

std::vector<PRJEntity*> usesOf(PRJEntity& entity);  // each as often as it is used
