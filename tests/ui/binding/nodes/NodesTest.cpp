// Nodes as scenes use them: constants go in by name, and the output is read as text.
#include <gmock/gmock.h>

#include "engine/objects/MemberReference.h"
#include "support/EngineTest.h"

namespace {

class NodesTest : public EngineTest {
 protected:
  /// The inputs are whole numbers, but for "true" and "false", numbers with a point and texts in
  /// quotes; an empty one is not set.
  std::string Output(const std::string& node, const std::vector<std::string>& inputs,
                     const std::vector<std::string>& names, const std::string& output = "Output") {
    std::string constants, fields;
    for (std::size_t i = 0; i < inputs.size(); ++i) {
      if (inputs[i].empty()) continue;
      const std::string& value = inputs[i];
      const std::string type = value[0] == '"'                        ? "ConstantString"
                               : value == "true" || value == "false"  ? "ConstantBool"
                               : value.find('.') != std::string::npos ? "ConstantFloat"
                                                                      : "ConstantInt";
      const std::string name = "c" + std::to_string(i);
      constants += R"({"name": ")" + name + R"(", "components": {")" + type + R"(": {"value": )" +
                   value + "}}}, ";
      fields +=
          (fields.empty() ? "\"" : ", \"") + names[i] + "\": \"" + name + ":" + type + ".Output\"";
    }
    const std::string scene = "n" + std::to_string(++scenes_);
    WriteContent("scenes/" + scene + ".json", R"({"objects": [)" + constants +
                                                  R"({"name": "node", "components": {")" + node +
                                                  "\": {" + fields + "}}}]}");
    EXPECT_EQ(Load(scene), "");
    return MemberReference(*Scenes::Find(scene)->Roots().back(), node + "." + output).GetText();
  }
  std::string Of(const std::string& node, const std::string& first, const std::string& second) {
    return Output(node, {first, second}, {"First", "Second"});
  }

 private:
  int scenes_ = 0;
};

TEST_F(NodesTest, WorkOutAndCompare) {
  const std::string cases[][4] = {{"MathAdd", "2147483647", "1", "-2147483648"},
                                  {"MathSubtractFloat", "1.5", "1", "0.5"},
                                  {"MathDivide", "1", "4", "0.25"},
                                  {"MathDivideLong", "5", "", "0"},
                                  {"MathMaxInt", "3", "7", "7"},
                                  {"LogicalAnd", "true", "false", "False"},
                                  {"LogicalOr", "true", "", "True"},
                                  {"LogicalGreaterThan", "5", "", "True"},
                                  {"LogicalLessThan", "5", "", "False"},
                                  {"LogicalGreaterThan", "", "5", "False"},
                                  {"LogicalLessThan", "1.5", "2", "True"},
                                  {"LogicalGreaterOrEqual", "2", "2", "True"},
                                  {"LogicalLessThan", R"("ant")", R"("bee")", "True"},
                                  {"Equality", "", "", "True"},
                                  {"Equality", "2", "", "False"},
                                  {"Equality", R"("a")", R"("a")", "True"}};
  for (const auto& [node, first, second, output] : cases) {
    EXPECT_EQ(Of(node, first, second), output) << node << " of " << first << " and " << second;
  }
  EXPECT_EQ(Output("MathFloor", {"-0.5"}, {"Input"}), "-1");
  EXPECT_EQ(Output("SingleToInt", {"-0.5"}, {"Input"}), "0");
  EXPECT_EQ(Output("IsNull", {"0"}, {"Input"}), "False");
  EXPECT_EQ(Output("IsNull", {}, {}), "True");
}

TEST_F(NodesTest, ChooseBetweenValues) {
  const std::vector<std::string> names{"Input", "IfTrue", "IfFalse"};
  EXPECT_EQ(Output("ConditionalString", {"true", R"("yes")", R"("no")"}, names), "yes");
  EXPECT_EQ(Output("ConditionalString", {"", R"("yes")", R"("no")"}, names), "no");
  EXPECT_EQ(Output("ConditionalInt", {"false", "1", ""}, names), "0");
}

}  // namespace
