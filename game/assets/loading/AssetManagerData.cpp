#include "game/assets/loading/AssetManagerData.h"

#include "engine/core/DataFile.h"

#include <algorithm>
#include <filesystem>

namespace Fetchwell::AssetLoading
{

namespace
{

// Returns the names of the templates in a list's folder.
std::vector<std::string> FindTemplates(AssetManagerData::AssetType inType)
{
	const std::filesystem::path folder =
	    std::filesystem::path(engine::Resources::DataFolder()) / "templates" / engine::EnumName(inType);
	std::vector<std::string> names;
	std::error_code error;
	for (const std::filesystem::directory_entry& entry : std::filesystem::directory_iterator(folder, error))
	{
		if (entry.path().extension() == ".xml")
		{
			names.push_back(entry.path().stem().string());
		}
	}
	std::sort(names.begin(), names.end());
	return names;
}

} // namespace

void AssetManagerData::Dependency::Describe(engine::RecordDescription<Dependency>& outRecord)
{
	outRecord.Field("m_AssetType", &Dependency::m_AssetType);
	outRecord.Field("m_AssetName", &Dependency::m_AssetName);
}

void AssetManagerData::AssetFileHolder::Describe(engine::RecordDescription<AssetFileHolder>& outRecord)
{
	outRecord.Field("m_AssetFile", &AssetFileHolder::m_AssetFile);
	outRecord.Field("m_Dependencies", &AssetFileHolder::m_Dependencies);
}

void AssetManagerData::AssetHolder::Describe(engine::RecordDescription<AssetHolder>& outRecord)
{
	outRecord.Field("m_AssetName", &AssetHolder::m_AssetName);
	outRecord.Field("m_AssetFiles", &AssetHolder::m_AssetFiles);
}

void AssetManagerData::AssetHolderList::Describe(engine::RecordDescription<AssetHolderList>& outRecord)
{
	outRecord.Field("m_AssetType", &AssetHolderList::m_AssetType);
	outRecord.Field("m_TakesFolder", &AssetHolderList::m_TakesFolder);
	outRecord.Field("m_AssetHolderList", &AssetHolderList::m_AssetHolderList);
}

void AssetManagerData::Describe(engine::RecordDescription<AssetManagerData>& outRecord)
{
	outRecord.Field("m_AllAssetBundlesList", &AssetManagerData::m_AllAssetBundlesList);
	outRecord.Field("m_AllResourcesList", &AssetManagerData::m_AllResourcesList);
}

const AssetManagerData::AssetHolder* AssetManagerData::AssetHolderList::Find(const std::string& inName) const
{
	const auto found = std::find_if(m_AssetHolderList.begin(), m_AssetHolderList.end(),
	                                [&](const AssetHolder& inHolder) { return inHolder.m_AssetName == inName; });
	return found != m_AssetHolderList.end() ? &*found : nullptr;
}

const AssetManagerData::AssetHolderList* AssetManagerData::FindList(EngineAssetType inStore, AssetType inType) const
{
	const std::vector<AssetHolderList>& lists =
	    inStore == EngineAssetType::Resource ? m_AllResourcesList : m_AllAssetBundlesList;
	const auto place = static_cast<std::size_t>(inType);
	return place < lists.size() ? &lists[place] : nullptr;
}

std::shared_ptr<AssetManagerData> AssetManagerData::LoadResource(const std::string& inPath)
{
	const std::optional<std::string> file = engine::Resources::FindFile(inPath, {".assets"});
	const auto data = std::make_shared<AssetManagerData_Wrapper>();
	if (!file || !engine::DataFile::Read<AssetManagerData>(*file, *data))
	{
		return nullptr;
	}
	for (AssetHolderList& list : data->m_AllResourcesList)
	{
		for (const std::string& name :
		     list.m_TakesFolder ? FindTemplates(list.m_AssetType) : std::vector<std::string>())
		{
			if (list.Find(name) == nullptr)
			{
				AssetHolder& holder = list.m_AssetHolderList.emplace_back();
				holder.m_AssetName = name;
				holder.m_AssetFiles.front().m_AssetFile = name;
			}
		}
	}
	return data;
}

} // namespace Fetchwell::AssetLoading
