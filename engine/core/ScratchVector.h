#pragma once

#include <utility>
#include <vector>

namespace engine
{

// A list for the moment, without asking for memory each time: it takes over what an earlier one of its kind has left.
// Lists that live at the same time, as in calls within calls, are lists of their own.
template <class T>
class ScratchVector
{
public:
	ScratchVector()
	{
		if (!s_Spare.empty())
		{
			m_Items.swap(s_Spare.back());
			s_Spare.pop_back();
		}
	}
	ScratchVector(const ScratchVector&) = delete;
	ScratchVector& operator=(const ScratchVector&) = delete;
	~ScratchVector()
	{
		m_Items.clear();
		s_Spare.push_back(std::move(m_Items));
	}

	std::vector<T>& operator*() { return m_Items; }
	std::vector<T>* operator->() { return &m_Items; }
	const std::vector<T>& operator*() const { return m_Items; }
	const std::vector<T>* operator->() const { return &m_Items; }

private:
	std::vector<T> m_Items;
	static inline thread_local std::vector<std::vector<T>> s_Spare;
};

} // namespace engine
