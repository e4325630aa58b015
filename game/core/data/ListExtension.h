#pragma once

#include <vector>

// A pair whose parts have names.
template <class T1, class T2>
struct Tuple
{
	T1 First{};
	T2 Second{};
};

namespace ListExtension
{

// Cuts the list or fills it up with copies of the element.
template <class T>
void Resize(std::vector<T>& outList, int inSize, const T& inElement = T())
{
	outList.resize(static_cast<std::size_t>(inSize), inElement);
}

} // namespace ListExtension
