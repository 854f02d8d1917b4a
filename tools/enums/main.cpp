// Turns lists of member names into C++ enumerations:
//
//   make-enums <folder with Resources.txt, Stats.txt ...> <folder for Resources.h ... and
//   Names.cpp>
//
// A line of a list is a member, "Wood" or "None = 0", and "#" begins a comment. A member without a
// value of its own has the id hash of its name.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>
#include <vector>

#include "engine/language/CRCUtils.h"

namespace {

struct Member {
  std::string name;
  std::int32_t value;
};

Member ReadMember(const std::string& line) {
  std::istringstream words(line);
  std::string name, equals, rest;
  words >> name;
  // A name alone gets its hash as value, so its place in the list doesn't matter and members can
  // be moved or inserted freely.
  if (!(words >> equals)) return {name, CRCUtils::GenerateInt(name)};
  std::int32_t value = 0;
  // The equals sign has to stand apart: "None = 0" is read, "None=0" and "None =0" are refused. So
  // are a number too large for 32 bits and anything after the value.
  if (equals != "=" || !(words >> value) || words >> rest) {
    throw std::runtime_error("no member and value: " + line);
  }
  return {name, value};
}

std::vector<Member> ReadMembers(const std::filesystem::path& path) {
  std::ifstream file(path);
  if (!file) throw std::runtime_error(path.string() + ": can't be read");
  std::vector<Member> members;
  std::map<std::int32_t, std::string> names;
  for (std::string line; std::getline(file, line);) {
    // Without a "#" find returns npos, which erase would answer with an exception; the minimum
    // turns it into the line's end, where nothing is erased.
    line.erase(std::min(line.find('#'), line.size()));
    // Skips empty lines and those that held only a comment. "\r" is there for lists with Windows
    // line ends.
    if (line.find_first_not_of(" \t\r") == line.npos) continue;
    Member member = ReadMember(line);
    // emplace keeps the first member of a value, so the message can name both. This catches a name
    // listed twice, two equal numbers and two names whose hashes collide.
    auto [other, isNew] = names.emplace(member.value, member.name);
    if (!isNew) {
      throw std::runtime_error(path.string() + ": " + other->second + " and " + member.name +
                               " have the same value");
    }
    members.push_back(member);
  }
  return members;
}

/// Leaves a file alone that has this text already, so that nothing is built again for it.
void Write(const std::filesystem::path& path, const std::string& text) {
  std::ifstream old(path);
  // A file that doesn't exist yet fails the first test and is written.
  if (old && std::string(std::istreambuf_iterator<char>(old), {}) == text) return;
  if (!(std::ofstream(path) << text))
    throw std::runtime_error(path.string() + ": can't be written");
}

struct Enumeration {
  std::string name;
  std::vector<Member> members;
};

std::string Header(const Enumeration& enumeration) {
  std::ostringstream out;
  out << "#pragma once\n\n#include <cstdint>\n\n";
  out << "enum class " << enumeration.name << " : std::int32_t {\n";
  for (auto& [name, value] : enumeration.members) out << "  " << name << " = " << value << ",\n";
  out << "};\n";
  return out.str();
}

// Builds one source file for all enumerations: first the includes of their headers, then a
// constant for each. "Stats" becomes kStats, made from the text "Stats", its typeid and the pairs
// of member name and value.
std::string Names(const std::vector<Enumeration>& enumerations) {
  std::ostringstream out;
  for (auto& [name, members] : enumerations) out << "#include \"enums/" << name << ".h\"\n";
  out << "#include \"engine/values/EnumInfo.h\"\n\nnamespace {\n";
  for (auto& [name, members] : enumerations) {
    out << "const EnumInfo k" << name << "(\"" << name << "\", typeid(" << name << "), {\n";
    for (auto& [member, value] : members) out << "  {\"" << member << "\", " << value << "},\n";
    out << "});\n";
  }
  out << "}\n";
  return out.str();
}

}  // namespace

int main(int count, char** arguments) try {
  if (count != 3) throw std::runtime_error("make-enums <lists> <results>");
  const std::filesystem::directory_iterator lists(arguments[1]);
  const std::filesystem::path results = arguments[2];
  std::vector<Enumeration> enumerations;
  // A directory is listed in no particular order. The set sorts the paths, so the same lists
  // always give the same Names.cpp and Write can leave it alone.
  for (const std::filesystem::path& list :
       std::set<std::filesystem::path>(begin(lists), end(lists))) {
    // The file's name without its extension names the enumeration and its header: Stats.txt gives
    // Stats and Stats.h.
    enumerations.push_back({list.stem(), ReadMembers(list)});
    Write(results / (enumerations.back().name + ".h"), Header(enumerations.back()));
  }
  // Written only after every list has been read: a bad list ends the run before this, though
  // headers of earlier lists may already be new.
  Write(results / "Names.cpp", Names(enumerations));
} catch (const std::exception& error) {
  std::cerr << error.what() << "\n";
  return 1;
}
