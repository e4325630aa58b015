/*
 * Turns diagnostic data of behaviour trees into readable text. The log is joined from its oldest
 * entry to its newest, and type names are shortened. A desire list becomes an indented tree:
 * DumpChildren picks the entries of one parent at one depth, lets ItemText format each, and calls
 * itself for the next depth.
 */
#include "unused/ai/framework/AIDiagnostics.h"

#include "engine/core/Time.h"

#include <algorithm>

namespace
{

constexpr const char* RED = "FF0000FF";
constexpr double MIN_SHOWN_TIME = 1.0;

std::string WithoutArguments(const std::string& inName)
{
	// "Attack(3)" becomes "Attack". Without a bracket, find returns npos and the whole name is
	// kept.
	return inName.substr(0, inName.find('('));
}

std::string ColorSwitch(const std::string& inColor)
{
	// Closes a colour tag first, so the surrounding text must already have one open.
	return "</color><color=\"#" + inColor + "\">";
}

std::string Join(const std::vector<std::string>& inReasons)
{
	std::string text;
	for (const std::string& reason : inReasons)
	{
		// Empty reasons leave no stray commas: "", "a", "", "b" gives "a, b".
		text += text.empty() || reason.empty() ? reason : ", " + reason;
	}
	return text;
}

} // namespace

std::string AICircularLog::ToString() const
{
	std::string text;
	// The offset counts back from the newest entry, so the loop starts at the oldest. Empty
	// entries add no line.
	for (int offset = GetCapacity() - 1; offset >= 0; --offset)
	{
		const std::string line = GetLastItem(offset);
		text += line.empty() ? line : line + "\n";
	}
	return text;
}

void AIDesireInfoList::DumpChildren(std::string& outText, const std::string& inNodeName,
                                    const std::string& inRestoreColor, int inDepth) const
{
	std::vector<const AIDesireInfo*> children;
	for (const AIDesireInfo& info : m_List)
	{
		// Only the stored parent name is stripped here, so inNodeName must be passed without
		// arguments.
		if (info.m_Depth == inDepth && WithoutArguments(info.m_Parent) == inNodeName)
		{
			children.push_back(&info);
		}
	}
	std::stable_sort(children.begin(), children.end(),
	                 [](const AIDesireInfo* inA, const AIDesireInfo* inB) { return inA->m_Name < inB->m_Name; });
	for (const AIDesireInfo* child : children)
	{
		// Depths 0 and 1 aren't indented; depth 3 gets four spaces.
		outText += std::string(static_cast<std::size_t>(std::max(inDepth - 1, 0)) * 2, ' ');
		outText += ItemText(*child, inRestoreColor);
		DumpChildren(outText, WithoutArguments(child->m_Name), inRestoreColor, inDepth + 1);
	}
}

std::string AIDesireInfoList::ItemText(const AIDesireInfo& inInfo, const std::string& inRestoreColor) const
{
	const bool isWanted = inInfo.m_Desirability > 0;
	const auto stamp = m_LatestNonZeroTimestamp.find(inInfo.m_Name + inInfo.m_Parent);
	// Without a stamp the time is 0 and isn't shown. An unwanted "Shoot" last stamped 2.5 seconds
	// ago, with reasons a and b, gives "Shoot:0(2.500000) (a, b)".
	const double passed = stamp != m_LatestNonZeroTimestamp.end() ? engine::Time::Now() - stamp->second : 0.0;
	const std::string time = passed > MIN_SHOWN_TIME ? "(" + std::to_string(passed) + ")" : std::string();
	return (isWanted ? ColorSwitch(RED) : std::string()) + inInfo.m_Name + ":" + std::to_string(inInfo.m_Desirability) +
	       time + " (" + Join(inInfo.m_LossReasonList) + ")" +
	       (isWanted ? ColorSwitch(inRestoreColor) : std::string()) + "\n";
}

std::string AIBTUtils::GetDesireName(const std::string& inTypeName)
{
	constexpr std::string_view WORD = "Desire";
	const std::size_t dot = inTypeName.rfind('.');
	std::string name = dot != std::string::npos ? inTypeName.substr(dot + 1) : std::string();
	for (std::size_t at = name.find(WORD); at != std::string::npos; at = name.find(WORD, at))
	{
		// The position stays the same after erasing, because the rest of the name has moved up to
		// it.
		name.erase(at, WORD.size());
	}
	return name;
}
