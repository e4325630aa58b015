#pragma once

namespace Math
{

enum class Axis
{
	X_Positive = 1,
	Y_Positive = 2,
	Z_Positive = 3,
	X_Negative = 4,
	Y_Negative = 5,
	Z_Negative = 6
};

} // namespace Math
