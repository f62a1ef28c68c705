/*
 * Writes a structure with many kinds of fields to JSON, reads it back and compares, then feeds in
 * faulty texts to see what is reported and what is kept. The types at the top are registered as
 * the program starts, which lets an owned object be created from its "type" name. The last test
 * looks up those same names in the registry directly.
 */
#include "engine/core/json_fields.h"

#include <cmath>

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include "engine/core/type_registry.h"

namespace {

// The numbers differ from the positions 0 and 1, so mixing up the two would show.
enum class Flavour { Sweet = 10, Sour = 20 };
ENUM_NAMES(Flavour, Sweet, Sour)

struct Step : Object {
  int number = 0;
  void Describe(Fields& fields) override { fields("number", number); }
};
REGISTER_TYPE(Step, "Test.Step");

// Both twins share the short name "Twin", which makes a search by that name ambiguous.
struct OneTwin : Object {};
struct OtherTwin : Object {};
REGISTER_TYPE(OneTwin, "One.Twin");
REGISTER_TYPE(OtherTwin, "Other.Twin");

struct Inner {
  // The default differs from the weights the tests write, so a field that was skipped can't pass
  // for one that was read.
  float weight = 1.5f;
  void Describe(Fields& fields) { fields("weight", weight); }
  bool operator==(const Inner&) const = default;
};

// Holds no references to scene objects or assets, so the tests can read it without any Sources.
struct Everything {
  bool flag = false;
  int whole = 0;
  int64_t big = 0;
  float single = 0;
  double money = 0;
  std::string text;
  std::optional<std::string> maybe;
  Flavour flavour = Flavour::Sweet;
  Vec3 place{0, 0, 0};
  Color color;
  std::vector<Inner> list;
  std::map<int, double> byNumber;
  std::unordered_map<std::string, Inner> byName;
  std::map<Flavour, int> byFlavour;
  Owned<Step> step;

  void Describe(Fields& fields) {
    fields("flag", flag);
    fields("whole", whole);
    fields("big", big);
    fields("single", single);
    fields("money", money);
    fields("text", text);
    fields("maybe", maybe);
    fields("flavour", flavour);
    fields("place", place);
    fields("color", color);
    fields("list", list);
    fields("byNumber", byNumber);
    fields("byName", byName);
    fields("byFlavour", byFlavour);
    fields("step", step);
  }
};

TEST(JsonFieldsTest, EveryKindComesBackExactly) {
  Everything made;
  made.flag = true;
  made.whole = -7;
  // This is 2^53 + 1, the first whole number that a double can't hold, so a detour through double
  // would change it.
  made.big = 9007199254740993;
  made.single = 0.1f;
  made.money = 1e93;
  made.text = "quotes \" and \xF0\x9F\x98\x80";
  // An empty text that is present must not come back as an absent one.
  made.maybe = "";
  made.flavour = Flavour::Sour;
  made.place = {1.1f, -2.2f, 3e-20f};
  made.list = {{0.3f}, {INFINITY}};
  made.byNumber = {{10, 1234567890.25}, {9, -INFINITY}};
  made.byName["b"].weight = 2;
  made.byName["a"].weight = 3;
  made.byFlavour[Flavour::Sour] = 4;
  made.step = std::make_unique<Step>();
  made.step->number = 12;

  std::string text = JsonFields::WriteText(JsonFields::Describing(made));
  Everything read;
  EXPECT_TRUE(JsonFields::ReadText(text, JsonFields::Describing(read), JsonFields::Unknown::Report)
                  .empty());
  EXPECT_EQ(read.big, made.big);
  EXPECT_EQ(read.single, made.single);
  EXPECT_EQ(read.money, made.money);
  EXPECT_EQ(read.text, made.text);
  EXPECT_EQ(read.maybe, made.maybe);
  EXPECT_EQ(read.place, made.place);
  EXPECT_EQ(read.list, made.list);
  EXPECT_EQ(read.byNumber, made.byNumber);
  EXPECT_EQ(read.byName, made.byName);
  EXPECT_EQ(read.step->number, 12);
  // Writing again also covers the fields without a check of their own, such as flag, flavour and
  // byFlavour.
  EXPECT_EQ(JsonFields::WriteText(JsonFields::Describing(read)), text);
  EXPECT_NE(text.find("\"single\": 0.1,"), std::string::npos) << text;
  // The keys follow the order of the numbers; sorted as text, "10" would come first.
  EXPECT_LT(text.find("\"9\""), text.find("\"10\""));
}

TEST(JsonFieldsTest, ABadFieldDoesNotAffectTheOthers) {
  Everything read;
  read.whole = 3;
  auto problems = JsonFields::ReadText(
      R"({"flag": "true", "whole": "many", "big": "12", "money": "1.5", "flavour": "sur",
          "text": 5, "list": [{"weight": "x"}, {"weight": 2}], "unknown": 1, "step": {"type": "Test.Stepp"}})",
      JsonFields::Describing(read), JsonFields::Unknown::Skip);
  // The four are whole, flavour, the first weight and step, in the order of Describe. The key
  // "unknown" isn't counted because of Unknown::Skip, and "true", "12", "1.5" and 5 are converted
  // without a problem.
  ASSERT_EQ(problems.size(), 4u);
  EXPECT_EQ(problems[0].field, "whole");
  EXPECT_NE(problems[1].message.find("nearest is 'Sour'"), std::string::npos);
  EXPECT_EQ(problems[2].field, "list[0].weight");
  EXPECT_NE(problems[3].message.find("nearest is 'Test.Step'"), std::string::npos);
  EXPECT_EQ(read.whole, 3);
  EXPECT_EQ(read.big, 12);
  EXPECT_EQ(read.text, "5");
  EXPECT_EQ(read.list[1].weight, 2);
  EXPECT_TRUE(read.flag);
}

TEST(JsonFieldsTest, TextsThatAreNestedTooDeeplyAreRefused) {
  auto nested = [](size_t levels) { return std::string(levels, '[') + std::string(levels, ']'); };
  for (auto* parse : {&JsonFields::Parse, &JsonFields::ParseSorted}) {
    // 100 is the last depth accepted and 101 the first refused. The text with 150000 levels has
    // 300000 characters, well below the size limit, so it is the depth that gets it refused.
    for (size_t levels : {size_t{100}, size_t{101}, size_t{150000}}) {
      std::string error;
      EXPECT_EQ(parse(nested(levels), error).is_null(), levels > 100) << levels;
      EXPECT_EQ(error.empty(), levels <= 100) << levels;
    }
  }
}

TEST(TypeRegistryTest, FindsByFullAndShortName) {
  EXPECT_EQ(TypeRegistry::Find("Test.Step"), TypeRegistry::Find("Step"));
  EXPECT_EQ(TypeRegistry::Find("Nothing"), nullptr);
  EXPECT_EQ(TypeRegistry::Find("Twin"), nullptr) << "either class may be meant";
  EXPECT_EQ(TypeRegistry::Find("Other.Twin"), TypeRegistry::Find(typeid(OtherTwin)));
  // An ambiguous short name finds no class, but the message can still offer a full name.
  EXPECT_EQ(TypeRegistry::NearestName("Twin"), "One.Twin");
}

}  // namespace
