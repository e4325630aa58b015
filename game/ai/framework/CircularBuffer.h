#pragma once

#include <vector>

// Ring buffer of the last few values.
template <class T>
class CircularBuffer
{
public:
	CircularBuffer(int inCapacity, T inDefaultValue)
	    : m_LastValue(), m_DefaultValue(inDefaultValue),
	      m_Positions(static_cast<std::size_t>(inCapacity), inDefaultValue)
	{
	}

	void Add(T inValue)
	{
		m_LastIndex = m_LastIndex + 1 < GetCapacity() ? m_LastIndex + 1 : 0;
		m_Positions[static_cast<std::size_t>(m_LastIndex)] = inValue;
		m_LastValue = std::move(inValue);
	}

	int GetCapacity() const { return static_cast<int>(m_Positions.size()); }
	// 0 is the latest. Offsets beyond the capacity wrap around.
	T GetLastItem(int inRelativeOffset) const
	{
		if (inRelativeOffset < 0 || m_LastIndex < 0)
		{
			return m_DefaultValue;
		}
		const int capacity = GetCapacity();
		return m_Positions[static_cast<std::size_t>((m_LastIndex - inRelativeOffset % capacity + capacity) % capacity)];
	}
	bool DoLastNItemsContain(int inItemCount, const T& inValue) const
	{
		for (int i = 0; i < inItemCount; ++i)
		{
			if (GetLastItem(i) == inValue)
			{
				return true;
			}
		}
		return false;
	}

protected:
	const T& LastValue() const { return m_LastValue; }

private:
	T m_LastValue; // until the first Add: T(), not the default
	T m_DefaultValue;
	std::vector<T> m_Positions;
	int m_LastIndex = -1;
};
