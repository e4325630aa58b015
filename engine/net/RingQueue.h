#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

namespace engine
{

// First in, first out, for what comes and goes with every packet. Elements that leave are not destroyed but used again,
// with whatever memory they hold, so that a running connection asks for none.
template <class T>
class RingQueue
{
public:
	bool IsEmpty() const { return m_Count == 0; }
	std::size_t Count() const { return m_Count; }
	// From the oldest.
	T& operator[](std::size_t inIndex) { return m_Places[(m_First + inIndex) & m_Mask]; }
	T& Front() { return m_Places[m_First]; }

	// Still as an earlier element left it: set all of it.
	T& PushBack()
	{
		if (m_Count == m_Places.size())
		{
			Grow();
		}
		return (*this)[m_Count++];
	}
	void PopFront()
	{
		// Starting over whenever it can, it keeps to the few places that the processor has in its cache.
		m_First = --m_Count == 0 ? 0 : (m_First + 1) & m_Mask;
	}

private:
	void Grow()
	{
		std::rotate(m_Places.begin(), m_Places.begin() + static_cast<std::ptrdiff_t>(m_First), m_Places.end());
		m_First = 0;
		m_Places.resize(std::max<std::size_t>(1, 2 * m_Count));
		m_Mask = m_Places.size() - 1;
	}

	std::vector<T> m_Places; // a power of two of them
	std::size_t m_Mask = 0;
	std::size_t m_First = 0;
	std::size_t m_Count = 0;
};

} // namespace engine
