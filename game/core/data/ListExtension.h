#pragma once

#include <algorithm>
#include <vector>

namespace ListExtension
{

// Shortens the list, or fills it up with copies of the element.
template <class T>
void Resize(std::vector<T>& outList, int inSize, const T& inElement = T())
{
	outList.resize(static_cast<std::size_t>(inSize), inElement);
}

// Whether both lists have the same length, and the second contains every element of the first in any order.
template <class T>
bool CompareLists(const std::vector<T>& inList1, const std::vector<T>& inList2)
{
	return inList1.size() == inList2.size() && std::all_of(inList1.begin(), inList1.end(), [&](const T& inElement) {
		       return std::find(inList2.begin(), inList2.end(), inElement) != inList2.end();
	       });
}

} // namespace ListExtension
