#pragma once

#include "game/ai/framework/CircularBuffer.h"

#include <map>
#include <string>

class HumanMemory;
class IDesire;
class INode;

// Diagnostics of behaviour trees. The reporting functions are stubs: nothing is recorded.

// Ring buffer of log lines.
class AICircularLog final : public CircularBuffer<std::string>
{
public:
	using CircularBuffer::CircularBuffer;

	// Returns one entry per line, the oldest first.
	std::string ToString() const;
};

// Snapshot of a desire at one tick.
struct AIDesireInfo
{
	int m_Depth;
	std::string m_Name;
	int m_Desirability;
	std::string m_Parent;
	std::vector<std::string> m_LossReasonList;
};

// The desires of a behaviour tree, as text with colour tags.
class AIDesireInfoList final
{
public:
	AIDesireInfoList() = default;
	explicit AIDesireInfoList(std::vector<AIDesireInfo> inList) : m_List(std::move(inList)) {}

	void Reset() { m_List.clear(); }
	void Add(int, const std::string&, int, const std::vector<std::string>&) {}
	void Add(const std::string&, int, const std::vector<std::string>&) {}
	std::string ToString() const { return {}; }
	// Appends the children of a node with all their descendants, sorted by name.
	void DumpChildren(std::string& outText, const std::string& inNodeName, const std::string& inRestoreColor,
	                  int inDepth) const;

private:
	std::string ItemText(const AIDesireInfo& inInfo, const std::string& inRestoreColor) const;

	std::vector<AIDesireInfo> m_List;
	std::map<std::string, double> m_LatestNonZeroTimestamp; // by name and parent
};

namespace AIBTUtils
{

inline void AddInfoToDesireInfoList(const HumanMemory&, const std::string&, int, const std::vector<std::string>&)
{
}
inline void AddInfoToDesireInfoList(const HumanMemory&, const IDesire&, int, const std::vector<std::string>&)
{
}
inline void ClearStatusString(const HumanMemory&, const INode&)
{
}
inline void SetStatusString(const HumanMemory&, const std::string&, const INode&)
{
}
inline void AddToCircularLog(const HumanMemory&, const std::string&, const INode&)
{
}
// Takes a timestamp, or a resource that holds one. A stub: always returns -1.
template <class Time>
float GetRemainingTime(const Time&)
{
	return -1.0f;
}
// Returns "GoBack" for "Nodes.DesireGoBack", and an empty string for a name without a dot.
std::string GetDesireName(const std::string& inTypeName);

} // namespace AIBTUtils
