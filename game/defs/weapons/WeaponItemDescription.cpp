#include "game/defs/weapons/WeaponItemDescription.h"

#include "engine/core/EnumNames.h"
#include "game/defs/items/CatalogueId.h"
#include "game/defs/weapons/WeaponID.h"

#include <stdexcept>

using DataParsing::DataNode;

namespace
{

void LoadCustomNames(std::map<std::string, std::string>& outNames, const DataNode* inNode)
{
	if (inNode == nullptr)
	{
		return;
	}
	if (!inNode->IsList)
	{
		engine::Log::Error("Custom names is not a list!");
		return;
	}
	for (const DataNode& element : *inNode)
	{
		const std::string guid = element.FindValue("Guid").value_or("");
		if (guid.empty())
		{
			engine::Log::Warning("No guid defined for custom name");
		}
		else if (!outNames.emplace(guid, element.FindValue("ModelName").value_or("")).second)
		{
			throw std::invalid_argument("Duplicate custom name for weapon upgrade " + guid);
		}
	}
}

} // namespace

void WeaponItemDescription::DeserializeCustom(const DataNode& inNode)
{
	ItemDescription::DeserializeCustom(inNode);
	m_ID = ReadCatalogueId<WeaponDefs::WeaponID>(inNode, "WeaponID", Guid(), "Cannot parse weapon id from ");
	m_Category = WeaponDefs::GetWeaponSlot(m_ID);
	m_AmmoType = inNode.FindEnumValue("AmmoType", AmmoBaseType::None);
	ReadFigures(inNode);
	engine::Log::Information("PLAYFAB: weapon: " + std::string(engine::EnumName(m_ID)) +
	                         ", RPM: " + std::to_string(m_RPM));
	LoadCustomNames(m_CustomUpgradeNames, inNode.FindNode("CustomUpgrades"));
}

void WeaponItemDescription::ReadFigures(const DataNode& inNode)
{
	const auto readShort = [&](const char* inKey, int inDefault) {
		return static_cast<std::int16_t>(inNode.FindIntValue(inKey, inDefault));
	};
	m_MagazineCapacity = readShort("Magazine", 1);
	m_AccuracyMultiplier = inNode.FindFloatValue("Accuracy", 0.6f);
	m_MaxAmmoCapacity = readShort("MaxAmmo", 10);
	m_ZoomModifier = inNode.FindFloatValue("Zoom", 1.0f);
	m_Pellets = readShort("Pellets", 4);
	m_DamageMax = inNode.FindFloatValue("DamageMax", 1.0f);
	m_DamageMin = inNode.FindFloatValue("DamageMin", 1.0f);
	m_FalloffMin = inNode.FindFloatValue("FalloffMin", 10.0f);
	m_FalloffMax = inNode.FindFloatValue("FalloffMax", 60.0f);
	m_RPM = inNode.FindIntValue("RPM", 1);
	m_ReloadTime = inNode.FindFloatValue("ReloadTime", -1.0f);
	m_HeadshotMult = inNode.FindFloatValue("HeadshotMult", 1.5f);
	m_DamageIncreasePerLevel = inNode.FindFloatValue("DamageIncreasePerLevel", 0.05f);
	m_WeaponStabilizer = inNode.FindFloatValue("WeaponStabilizer", 1.0f);
	m_AimStabilizer = inNode.FindFloatValue("AimStabilizer", 1.0f);
	m_Knockback = inNode.FindFloatValue("Knockback", 0.0f);
	m_StaminaMod = inNode.FindFloatValue("Stamina", 1.0f);
	m_Spread = inNode.FindFloatValue("Spread", 3.0f);
	m_SpreadIncrease = inNode.FindFloatValue("SpreadIncrease", 1.0f);
}

const std::string& WeaponItemDescription::GetUpgradeName(const std::string& inUpgradeGuid,
                                                         const std::string& inDefaultModelName) const
{
	const auto found = m_CustomUpgradeNames.find(inUpgradeGuid);
	return found != m_CustomUpgradeNames.end() ? found->second : inDefaultModelName;
}
