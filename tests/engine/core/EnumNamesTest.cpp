#include "engine/core/EnumNames.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace
{

enum class Sparse
{
	Below = -7,
	First = 0,
	Again = 0,
	Far = 900
};

template <class A, class B>
struct Holder
{
	enum class Nested
	{
		One,
		Three = 3
	};
};

} // namespace

template <>
struct engine::EnumRange<Sparse>
{
	static constexpr int MIN = -7;
	static constexpr int MAX = 900;
};

TEST(EnumNames, FindsTheMembersOfSparseEnumerations)
{
	std::vector<std::pair<int, std::string>> members;
	engine::ForEachEnumerator<Sparse>(
	    [&](Sparse inValue, std::string_view inName) { members.emplace_back(static_cast<int>(inValue), inName); });
	EXPECT_EQ(members, (std::vector<std::pair<int, std::string>>{{-7, "Below"}, {0, "First"}, {900, "Far"}}));
	EXPECT_EQ(engine::EnumName(static_cast<Sparse>(5)), "");
	EXPECT_EQ(engine::EnumName(static_cast<Sparse>(901)), "");
	EXPECT_EQ(engine::EnumFromName<Sparse>("Far"), Sparse::Far);
	EXPECT_EQ(engine::EnumFromName<Sparse>("far"), std::nullopt);
}

TEST(EnumNames, TypeNameIsNotMistakenForAMember)
{
	using Nested = Holder<Holder<int, int>, char>::Nested;
	EXPECT_EQ(engine::EnumName(Nested::Three), "Three");
	EXPECT_EQ(engine::EnumName(static_cast<Nested>(2)), "");
	EXPECT_EQ(engine::EnumTypeName<Nested>(), "Nested");
}
