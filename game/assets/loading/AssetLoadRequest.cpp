#include "game/assets/loading/AssetLoadRequest.h"

#include "engine/core/Component.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/assets/loading/AssetManager.h"

namespace Fetchwell::AssetLoading
{

namespace
{

constexpr std::string_view FILE_SCHEME = "file://";
constexpr const char* BUNDLE_ENDING = ".engine3d";

// "Rifles/M16" is found in its bundle as "M16".
std::string GetAssetName(const std::string& inFileName)
{
	return inFileName.substr(inFileName.rfind('/') + 1);
}

} // namespace

std::string AssetLoaderUtilities::GetBundleFolder()
{
	return engine::Resources::DataFolder() + "/Bundles";
}

std::string AssetLoaderUtilities::GetFullAssetPath(const AssetFileKey& inKey)
{
	const std::string path = std::string(engine::EnumName(inKey.Type)) + "/" + inKey.FileName;
	return inKey.Store == AssetManagerData::EngineAssetType::Resource
	           ? path
	           : std::string(FILE_SCHEME) + "/" + GetBundleFolder() + "/" + path + BUNDLE_ENDING;
}

std::string AssetLoaderUtilities::FileOfUrl(const std::string& inUrl)
{
	return inUrl.starts_with(FILE_SCHEME) ? inUrl.substr(FILE_SCHEME.size() + 1) : inUrl;
}

AssetLoadRequestBase::AssetLoadRequestBase(AssetFileKey inKey, Priority inPriority, engine::Component& inOwner,
                                           OnLoadingRequestFinished inOnFinished)
    : m_Key(std::move(inKey)), m_Priority(inPriority), m_FullAssetPath(AssetLoaderUtilities::GetFullAssetPath(m_Key)),
      m_Owner(inOwner), m_OnFinished(std::move(inOnFinished))
{
}

void AssetLoadRequestBase::StartLoading()
{
	const bool isResource = m_Key.Store == EngineAssetType::Resource;
	m_Owner->StartTask(isResource ? LoadResource(shared_from_this()) : LoadAssetBundle(shared_from_this()));
}

void AssetLoadRequestBase::TerminateLoading()
{
	m_WantToStop = true;
	m_OnFinished(m_Key, false);
}

engine::Task AssetLoadRequestBase::LoadResource(Self inSelf)
{
	inSelf->BeginLoad(inSelf->m_FullAssetPath, AssetManager::GetCurrentThreadPriority());
	while (!inSelf->IsLoadDone())
	{
		if (inSelf->m_WantToStop)
		{
			co_await HandleFailedLoading(inSelf);
			co_return;
		}
		co_await engine::NextFrame();
	}
	if (!inSelf->HasObject())
	{
		if (engine::Resources::Exists(inSelf->m_FullAssetPath))
		{
			inSelf->LogFailure("Object is null", " | Failed to cast it to T!" + inSelf->m_FullAssetPath);
		}
		else
		{
			inSelf->LogFailure("Asset is null", " |  | 1");
		}
	}
	co_await HandleLoaded(inSelf);
}

engine::Task AssetLoadRequestBase::LoadAssetBundle(Self inSelf)
{
	const int count = static_cast<int>(inSelf->m_Dependencies.size());
	if (inSelf->m_DependencyCounter != count)
	{
		inSelf->LogFailure("Dependency Error",
		                   " | Invalid number of dependencies: " + std::to_string(inSelf->m_DependencyCounter) +
		                       " vs " + std::to_string(count));
		co_await HandleFailedLoading(inSelf);
		co_return;
	}
	const engine::LoadThrottle throttle(AssetManager::GetCurrentThreadPriority());
	while (!throttle.IsDue() && !inSelf->m_WantToStop)
	{
		co_await engine::NextFrame();
	}
	if (!inSelf->m_WantToStop)
	{
		inSelf->m_AssetBundle = engine::AssetBundle::Open(AssetLoaderUtilities::FileOfUrl(inSelf->m_FullAssetPath));
		if (inSelf->m_AssetBundle == nullptr)
		{
			engine::Log::Error("Can't load Asset (WWW error): " + inSelf->m_FullAssetPath +
			                   "\nthe bundle is missing or damaged");
		}
	}
	if (inSelf->m_AssetBundle == nullptr)
	{
		co_await HandleFailedLoading(inSelf);
		co_return;
	}
	const std::string name = GetAssetName(inSelf->m_Key.FileName);
	inSelf->LoadFromBundle(inSelf->m_AssetBundle, name);
	if (!inSelf->HasObject())
	{
		const bool isThere = inSelf->m_AssetBundle->Holds(name);
		inSelf->LogFailure(isThere ? "Object is null" : "Asset is null",
		                   isThere ? " | Failed to cast it to T!" + name : "");
	}
	co_await HandleLoaded(inSelf);
}

engine::Task AssetLoadRequestBase::HandleLoaded(Self inSelf)
{
	co_await engine::NextFrame();
	inSelf->m_IsLoaded = inSelf->HasObject();
	co_await CallLoadingFinishedToClients(inSelf);
	inSelf->RemoveDependenciesRefCount();
	inSelf->RemoveRefCount();
	inSelf->m_OnFinished(inSelf->m_Key, inSelf->HasObject());
}

engine::Task AssetLoadRequestBase::HandleFailedLoading(Self inSelf)
{
	inSelf->RemoveRefCount();
	inSelf->RemoveDependenciesRefCount();
	inSelf->TerminateLoading();
	co_await CallLoadingFinishedToClients(inSelf);
}

engine::Task AssetLoadRequestBase::CallLoadingFinishedToClients(Self inSelf)
{
	inSelf->CallLoadingDependencyFinished(inSelf->HasObject());
	while (inSelf->CallNextClient())
	{
		co_await engine::NextFrame();
	}
}

void AssetLoadRequestBase::AddDependencies(const std::vector<Self>& inDependencies)
{
	for (const Self& dependency : inDependencies)
	{
		m_Dependencies.push_back(dependency);
		++dependency->m_RefCount;
		if (dependency->m_IsLoaded)
		{
			++m_DependencyCounter;
		}
		else
		{
			dependency->m_Dependents.push_back(weak_from_this());
		}
	}
}

void AssetLoadRequestBase::CallLoadingDependencyFinished(bool inIsLoaded)
{
	for (const std::weak_ptr<AssetLoadRequestBase>& waiting : std::exchange(m_Dependents, {}))
	{
		// After a failure, the dependent request finds its count too low when it starts.
		if (const Self dependent = waiting.lock(); dependent != nullptr && inIsLoaded)
		{
			++dependent->m_DependencyCounter;
		}
	}
}

void AssetLoadRequestBase::RemoveRefCount()
{
	if (m_RefCount-- == 1)
	{
		m_AssetBundle = nullptr;
	}
}

void AssetLoadRequestBase::RemoveDependenciesRefCount()
{
	for (const Self& dependency : m_Dependencies)
	{
		dependency->RemoveDependenciesRefCount();
		dependency->RemoveRefCount();
	}
}

void AssetLoadRequestBase::LogFailure(std::string_view inProblem, const std::string& inDetail) const
{
	engine::Log::Error("Loading Asset Failed (" + std::string(inProblem) + "): " + m_FullAssetPath + " | " +
	                   TypeName() + inDetail);
}

void AssetLoadRequestBase::LogClientError(const std::exception& inError) const
{
	engine::Log::Error("Error while calling OnFinishedDelegate [" + ObjectName() + "][" + m_FullAssetPath + "][" +
	                   m_Owner->LogName() + "][" + std::string(engine::EnumName(m_Key.Store)) + "]:\n" +
	                   inError.what());
}

} // namespace Fetchwell::AssetLoading
