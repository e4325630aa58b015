#pragma once

#include <algorithm>
#include <vector>

namespace engine
{

// The components of one kind that are switched on, in no order.
template <class T>
class RunningList
{
public:
	const std::vector<T*>& All() const { return m_All; }
	void Add(T& inComponent) { m_All.push_back(&inComponent); }
	void Remove(T& inComponent)
	{
		// From the back: what is switched off was often switched on last.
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
