#pragma once

#include <algorithm>
#include <vector>

namespace engine
{

// The enabled components of one type. Unordered, since Remove fills the gap with the last one.
template <class T>
class RunningList
{
public:
	const std::vector<T*>& All() const { return m_All; }
	void Add(T& inComponent) { m_All.push_back(&inComponent); }
	void Remove(T& inComponent)
	{
		// From the back: components that are disabled were often enabled last.
		const auto found = std::find(m_All.rbegin(), m_All.rend(), &inComponent);
		if (found != m_All.rend())
		{
			*found = m_All.back();
			m_All.pop_back();
		}
	}

private:
	std::vector<T*> m_All;
};

} // namespace engine
