#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Map by name that keeps the order of insertion. Lookups are linear, so use it for a few hundred entries at most.
template <class Value>
class OrderedMap
{
public:
	using Entry = std::pair<std::string, Value>;

	OrderedMap() = default;
	OrderedMap(std::initializer_list<Entry> inEntries)
	{
		for (const Entry& entry : inEntries)
		{
			Set(entry.first, entry.second);
		}
	}

	// Returns nullptr if there is no such entry.
	const Value* Find(std::string_view inName) const { return const_cast<OrderedMap*>(this)->Find(inName); }
	Value* Find(std::string_view inName)
	{
		const auto found = std::find_if(m_Entries.begin(), m_Entries.end(),
		                                [inName](const Entry& inEntry) { return inEntry.first == inName; });
		return found != m_Entries.end() ? &found->second : nullptr;
	}
	bool Contains(std::string_view inName) const { return Find(inName) != nullptr; }
	// Returns the entry of that name, which is added at the end if it is missing.
	Value& operator[](std::string_view inName)
	{
		Value* present = Find(inName);
		return present != nullptr ? *present : m_Entries.emplace_back(std::string(inName), Value()).second;
	}
	// An existing entry keeps its position.
	void Set(std::string_view inName, Value inValue) { (*this)[inName] = std::move(inValue); }
	void Remove(std::string_view inName)
	{
		std::erase_if(m_Entries, [inName](const Entry& inEntry) { return inEntry.first == inName; });
	}
	void Clear() { m_Entries.clear(); }

	bool IsEmpty() const { return m_Entries.empty(); }
	std::size_t Size() const { return m_Entries.size(); }
	auto begin() { return m_Entries.begin(); }
	auto end() { return m_Entries.end(); }
	auto begin() const { return m_Entries.begin(); }
	auto end() const { return m_Entries.end(); }

	bool operator==(const OrderedMap&) const = default;

private:
	std::vector<Entry> m_Entries;
};
