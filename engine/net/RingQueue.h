#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

namespace engine
{

// Ring buffer (circular buffer): a FIFO queue for data that comes and goes with every packet. Removed elements are not
// destroyed but reused with the memory they own, so that a running connection allocates nothing.
template <class T>
class RingQueue
{
public:
	bool IsEmpty() const { return m_Count == 0; }
	std::size_t Count() const { return m_Count; }
	// Index 0 is the oldest element.
	T& operator[](std::size_t inIndex) { return m_Places[(m_First + inIndex) & m_Mask]; }
	T& Front() { return m_Places[m_First]; }

	// Returns an element that still has old values: set all of them.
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
		// Restarts at index 0 if possible, to use only the few elements that are in the CPU cache.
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

	std::vector<T> m_Places; // the size is a power of two
	std::size_t m_Mask = 0;
	std::size_t m_First = 0;
	std::size_t m_Count = 0;
};

} // namespace engine
