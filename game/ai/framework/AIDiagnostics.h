#pragma once

#include "game/ai/framework/CircularBuffer.h"

#include <map>
#include <string>

class HumanMemory;
class IDesire;
class INode;

// For whoever wants to know why a character does what it does. Nodes may report here; as long as nobody looks, nothing
// is kept.

// The last lines that somebody wrote.
class AICircularLog final : public CircularBuffer<std::string>
{
public:
	using CircularBuffer::CircularBuffer;

	// A line each, the oldest first.
	std::string ToString() const;
};

// A desire as it was at one tick.
struct AIDesireInfo
{
	int m_Depth;
	std::string m_Name;
	int m_Desirability;
	std::string m_Parent;
	std::vector<std::string> m_LossReasonList;
};

// The desires of a tree, for a text with coloured marks.
class AIDesireInfoList final
{
public:
	AIDesireInfoList() = default;
	explicit AIDesireInfoList(std::vector<AIDesireInfo> inList) : m_List(std::move(inList)) {}

	void Reset() { m_List.clear(); }
	void Add(int, const std::string&, int, const std::vector<std::string>&) {}
	void Add(const std::string&, int, const std::vector<std::string>&) {}
	std::string ToString() const { return {}; }
	// Those directly below a node and all below them, by name.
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
// Of a resource with a point in time, or of the point itself.
template <class Time>
float GetRemainingTime(const Time&)
{
	return -1.0f;
}
// "Nodes.DesireGoBack" is GoBack; without a dot there is none.
std::string GetDesireName(const std::string& inTypeName);

} // namespace AIBTUtils
