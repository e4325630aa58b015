#pragma once

#include <utility>
#include <vector>

namespace engine
{

// Scratch vector that reuses the capacity of earlier ones. Can be nested.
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
