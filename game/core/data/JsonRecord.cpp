#include "game/core/data/JsonRecord.h"

#include <cmath>
#include <limits>

namespace JsonRecord
{

namespace
{

template <class Number>
Number ReadWhole(const Json& inValue)
{
	if (const auto* integer = inValue.As<std::int64_t>(); integer != nullptr &&
	                                                      *integer >= std::numeric_limits<Number>::min() &&
	                                                      *integer <= std::numeric_limits<Number>::max())
	{
		return static_cast<Number>(*integer);
	}
	const auto* number = inValue.As<double>();
	// Strictly below, because the 64-bit maximum has no exact double and is rounded up.
	if (number == nullptr || !(std::abs(*number) < static_cast<double>(std::numeric_limits<Number>::max())))
	{
		Fail(inValue, "whole number");
	}
	return static_cast<Number>(std::nearbyint(*number));
}

} // namespace

void Fail(const Json& inValue, std::string_view inExpected)
{
	throw JsonError("Not a " + std::string(inExpected) + ": " + inValue.Write().substr(0, 80));
}

void Read(const Json& inValue, bool& outValue)
{
	const auto* truth = inValue.As<bool>();
	outValue = truth != nullptr ? *truth : (Fail(inValue, "truth value"), false);
}

void Read(const Json& inValue, int& outValue)
{
	outValue = ReadWhole<int>(inValue);
}

void Read(const Json& inValue, std::int64_t& outValue)
{
	outValue = ReadWhole<std::int64_t>(inValue);
}

void Read(const Json& inValue, double& outValue)
{
	const std::optional<double> number = inValue.Number();
	outValue = number ? *number : (Fail(inValue, "number"), 0.0);
}

void Read(const Json& inValue, float& outValue)
{
	double number = 0.0;
	Read(inValue, number);
	outValue = static_cast<float>(number);
}

void Read(const Json& inValue, std::string& outValue)
{
	const auto* text = inValue.As<std::string>();
	outValue = text != nullptr ? *text : (Fail(inValue, "text"), std::string());
}

Json Write(float inValue)
{
	return Json(static_cast<double>(inValue));
}

} // namespace JsonRecord
