#include "tutorial/GuidedProcess.h"

#include <map>

namespace {

std::map<FTUECommandTypes, GuidedSteps::Step>& AllSteps() {
  static std::map<FTUECommandTypes, GuidedSteps::Step> steps;
  return steps;
}

}  // namespace

GuidedSteps::GuidedSteps(std::initializer_list<std::pair<FTUECommandTypes, Step>> steps) {
  AllSteps().insert(steps.begin(), steps.end());
}

GuidedSteps::Step GuidedSteps::Find(FTUECommandTypes type) {
  const auto found = AllSteps().find(type);
  return found == AllSteps().end() ? nullptr : found->second;
}
