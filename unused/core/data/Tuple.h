#pragma once

// A pair with named members.
template <class T1, class T2>
struct Tuple
{
	T1 First{};
	T2 Second{};
};
