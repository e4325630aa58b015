#include "game/defs/weapons/WeaponUpgradeDescription.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/core/data/DataNode.h"
#include "game/defs/weapons/WeaponID.h"

#include <algorithm>

using DataParsing::DataNode;

namespace
{

using UpgradeValues = std::vector<std::pair<WeaponUpgradeEffect, float>>;

void ReadUpgrades(UpgradeValues& outValues, const DataNode* inNode)
{
	if (inNode == nullptr)
	{
		return;
	}
	for (const DataNode& child : *inNode)
	{
		const std::string name = child.Name.value_or("");
		const std::optional<WeaponUpgradeEffect> effect = engine::EnumFromName<WeaponUpgradeEffect>(name);
		const bool isKnown = std::any_of(outValues.begin(), outValues.end(),
		                                 [&](const auto& inValue) { return inValue.first == effect; });
		float value = 0.0f;
		if (!effect || isKnown)
		{
			engine::Log::Error("Error while reading weapon upgrades: '" + name +
			                   (isKnown ? "' is a duplicate" : "' is not an effect"));
		}
		else if (!child.ReadAsFloat(value))
		{
			engine::Log::Error("Can't parse weapon upgrade value");
		}
		else
		{
			outValues.emplace_back(*effect, value);
		}
	}
}

void ReadWeaponList(std::vector<WeaponDefs::WeaponID>& outList, const DataNode* inNode)
{
	if (inNode == nullptr || inNode->Nodes.empty())
	{
		return;
	}
	if (!inNode->IsList)
	{
		engine::Log::Error("Not a list for weapons!");
	}
	for (const DataNode& child : *inNode)
	{
		if (const auto weapon = engine::EnumFromName<WeaponDefs::WeaponID>(child.Content.value_or("")))
		{
			outList.push_back(*weapon);
		}
	}
}

} // namespace

void WeaponUpgradeDescription::DeserializeCustom(const DataNode& inNode)
{
	ItemDescription::DeserializeCustom(inNode);
	m_ModelName = inNode.FindValue("ModelName").value_or("");
	m_Slot = inNode.FindEnumValue("WeaponSlot", WeaponUpgradeSlot::Undefined);
	ReadUpgrades(m_UpgradeValues, inNode.FindNode("Upgrades"));
	ReadWeaponList(m_WhiteList, inNode.FindNode("WeaponWhiteList"));
	ReadWeaponList(m_BlackList, inNode.FindNode("WeaponBlackList"));
}
