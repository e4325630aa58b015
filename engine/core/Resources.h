#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>

namespace engine
{

// A text of the game data.
struct TextResource
{
	std::string Text;
};

// The game's data, by case-sensitive path without ending, and by type. Each resource is read once and shared; a
// missing one reads as none. A resource type T has a static `std::shared_ptr<T> LoadResource(const std::string&)`,
// or a specialisation of `ResourceLoader`.
template <class T>
struct ResourceLoader
{
	static std::shared_ptr<T> Load(const std::string& inPath) { return T::LoadResource(inPath); }
};
template <>
struct ResourceLoader<TextResource>
{
	static std::shared_ptr<TextResource> Load(const std::string& inPath);
};

class Resources
{
public:
	template <class T>
	static std::shared_ptr<T> Load(const std::string& inPath)
	{
		return std::static_pointer_cast<T>(
		    LoadCached(typeid(T), inPath, [&] { return std::shared_ptr<void>(ResourceLoader<T>::Load(inPath)); }));
	}

	static std::optional<std::string> Text(const std::string& inPath);

	// The folder that holds the game's data; found beside the program or above it unless it is set.
	static const std::string& DataFolder();
	static void SetDataFolder(std::string inFolder);
	// DATA/PATH + the first of the endings that exists, or none.
	static std::optional<std::string> FindFile(const std::string& inPath,
	                                           std::initializer_list<std::string_view> inEndings);
	// Whether there is a file of that path, of whatever type.
	static bool Exists(const std::string& inPath);
	// Lets go of everything that nobody else holds.
	static void UnloadUnused();
	// The same for a single one.
	template <class T>
	static void UnloadIfUnused(const std::string& inPath)
	{
		UnloadCached(typeid(T), inPath);
	}

	// Resources from another folder: their paths begin with the text that is given back.
	static std::string AddFolder(std::string inFolder);

private:
	static std::shared_ptr<void> LoadCached(std::type_index inType, const std::string& inPath,
	                                        const std::function<std::shared_ptr<void>()>& inLoad);
	static void UnloadCached(std::type_index inType, const std::string& inPath);
};

} // namespace engine
