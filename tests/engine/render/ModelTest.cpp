#include "engine/core/Resources.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Storage.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"

#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>
#include <cstring>
#include <filesystem>
#include <fstream>

using namespace engine;

namespace
{

// A triangle in front of the origin, skinned to two bones, in a glTF file as our model scripts write it.
constexpr const char* HEAD = R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}],
"nodes": [{"mesh": 0, "skin": 0}, {"name": "Chest"}, {"name": "Head"}],
"materials": [{"name": "Materials/Cloth"}],
"meshes": [{"primitives": [{"material": 0, "indices": 5, "attributes":
	{"POSITION": 0, "NORMAL": 1, "COLOR_0": 2, "_FINISH": 2, "JOINTS_0": 3, "WEIGHTS_0": 4}}]}],
"skins": [{"joints": [1, 2], "inverseBindMatrices": 6}],
"buffers": [{"byteLength": 244}],
"bufferViews": [{"buffer": 0, "byteLength": 244}],
"accessors": [
	{"bufferView": 0, "byteOffset": 0, "componentType": 5126, "count": 3, "type": "VEC3"},
	{"bufferView": 0, "byteOffset": 36, "componentType": 5126, "count": 3, "type": "VEC3"},
	{"bufferView": 0, "byteOffset": 72, "componentType": 5121, "count": 3, "type": "VEC4", "normalized": true},
	{"bufferView": 0, "byteOffset": 84, "componentType": 5121, "count": 3, "type": "VEC4"},
	{"bufferView": 0, "byteOffset": 96, "componentType": 5121, "count": 3, "type": "VEC4", "normalized": true},
	{"bufferView": 0, "byteOffset": 108, "componentType": 5123, "count": 3, "type": "SCALAR"},
	{"bufferView": 0, "byteOffset": 116, "componentType": 5126, "count": 2, "type": "MAT4"}]})";

class ModelTest : public testing::Test
{
protected:
	void SetUp() override
	{
		const std::string folder = Storage::Folder() + "/data";
		std::filesystem::create_directories(folder + "/Materials");
		Resources::SetDataFolder(folder);
		std::ofstream(folder + "/Materials/Cloth.material") << "<Material/>";
		WindowOptions options;
		options.IsOffscreen = true;
		ASSERT_TRUE(Window::Open(options));
	}
	void TearDown() override { Window::Close(); }

	template <class T>
	void Add(std::initializer_list<T> inValues)
	{
		const auto* bytes = reinterpret_cast<const char*>(std::data(inValues));
		m_Data.append(bytes, inValues.size() * sizeof(T));
	}

	void AddTriangle()
	{
		// In glTF space: the front face is counter-clockwise, and x points left when looking forward.
		Add<float>({1, 0, 5, 0, 2, 5, 0, 0, 5});
		Add<float>({0, 0, 1, 0, 0, 1, 0, 0, 1});
		Add<std::uint8_t>({10, 20, 30, 255, 10, 20, 30, 255, 10, 20, 30, 255});
		Add<std::uint8_t>({0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0});
		Add<std::uint8_t>({255, 0, 0, 0, 255, 0, 0, 0, 55, 200, 0, 0});
		Add<std::uint16_t>({0, 1, 2, 0});
		Add<float>({1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -3, -1, 0, 1});
		Add<float>({1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, -2, 0, 1});
	}

	std::string Pack(const std::string& inHead) const
	{
		const std::string head = inHead + std::string((4 - inHead.size() % 4) % 4, ' ');
		std::string file = "glTF";
		const auto number = [&file](std::size_t inNumber) {
			const auto value = static_cast<std::uint32_t>(inNumber);
			file.append(reinterpret_cast<const char*>(&value), sizeof(value));
		};
		number(2);
		number(28 + head.size() + m_Data.size());
		number(head.size());
		file += "JSON" + head;
		number(m_Data.size());
		file.append("BIN\0", 4);
		return file + m_Data;
	}

	static std::shared_ptr<Mesh> Load(const std::string& inName, const std::string& inFile)
	{
		std::ofstream(Resources::DataFolder() + "/" + inName + ".glb", std::ios::binary) << inFile;
		return Resources::Load<Mesh>(inName);
	}

	std::string m_Data;
};

} // namespace

TEST_F(ModelTest, ConvertsAGltfModelAndItsSkinToOurCoordinates)
{
	AddTriangle();
	const LogLines log;
	const std::shared_ptr<Mesh> mesh = Load("Triangle", Pack(HEAD));
	EXPECT_EQ(mesh->Vertices().size(), 3u);
	ASSERT_THAT(log.Complaints(), testing::IsEmpty());
	EXPECT_EQ(mesh->Vertices()[0].Position, (Vector3{-1.0f, 0.0f, 5.0f}));
	EXPECT_EQ(mesh->Indices(), (std::vector<std::uint32_t>{0, 2, 1}));
	EXPECT_EQ(mesh->Parts().at(0).Material, Resources::Load<Material>("Materials/Cloth"));
	EXPECT_EQ(mesh->Vertices()[1].Bones[0], 1);
	const MeshVertex& blended = mesh->Vertices()[2];
	EXPECT_EQ(blended.Bones, (std::array<std::uint8_t, 2>{0, 1}));
	EXPECT_EQ(blended.FirstWeight, 55);
	ASSERT_EQ(mesh->Bones().size(), 2u);
	EXPECT_EQ(mesh->Bones()[0].Name, "Chest");
	// The chest was modelled at (-3, 1, 0).
	EXPECT_EQ(mesh->Bones()[0].ToBone.MultiplyPoint({-3.0f, 1.0f, 0.0f}), Vector3());
}

// Compact vertex formats, as maps use them.
TEST_F(ModelTest, ReadsByteNormalsAndShortLightmapCoordinates)
{
	AddTriangle();
	Add<std::int8_t>({0, 127, 0, 0, -127, 0, 0, 0, 0, 0, -127, 0});
	Add<std::uint16_t>({0, 0, 65535, 0, 13107, 65535});
	std::string head = HEAD;
	const auto change = [&head](const std::string& inOld, const std::string& inNew) {
		head.replace(head.find(inOld), inOld.size(), inNew);
	};
	change("\"NORMAL\": 1", "\"NORMAL\": 7, \"TEXCOORD_1\": 8");
	change("[{\"byteLength\": 244}]", "[{\"byteLength\": 268}]");
	change("[{\"buffer\": 0, \"byteLength\": 244}]", R"([{"buffer": 0, "byteLength": 244},
		{"buffer": 0, "byteOffset": 244, "byteLength": 12, "byteStride": 4}, {"buffer": 0, "byteOffset": 256, "byteLength": 12}])");
	change("\"MAT4\"}", R"("MAT4"},
		{"bufferView": 1, "componentType": 5120, "count": 3, "type": "VEC3", "normalized": true},
		{"bufferView": 2, "componentType": 5123, "count": 3, "type": "VEC2", "normalized": true})");
	const LogLines log;
	const std::shared_ptr<Mesh> mesh = Load("Small", Pack(head));
	ASSERT_THAT(log.Complaints(), testing::IsEmpty());
	const std::vector<MeshVertex>& vertices = mesh->Vertices();
	ASSERT_EQ(vertices.size(), 3u);
	EXPECT_EQ(vertices[0].Normal, (Vector3{0.0f, 1.0f, 0.0f}));
	EXPECT_EQ(vertices[1].Normal, (Vector3{1.0f, 0.0f, 0.0f}));
	EXPECT_EQ(vertices[2].Normal, (Vector3{0.0f, 0.0f, -1.0f}));
	EXPECT_EQ(vertices[1].LightmapUv, (Vector2{1.0f, 1.0f}));
	EXPECT_EQ(vertices[2].LightmapUv, (Vector2{0.2f, 0.0f}));
}

TEST_F(ModelTest, ErrorsNameTheDamagedFile)
{
	AddTriangle();
	const auto with = [this](const std::string& inOld, const std::string& inNew) {
		std::string head = HEAD;
		head.replace(head.find(inOld), inOld.size(), inNew);
		return Pack(head);
	};
	std::string badCorner = Pack(HEAD);
	badCorner[badCorner.size() - m_Data.size() + 108] = 7;
	const std::string whole = Pack(HEAD);
	const std::vector<std::string> files = {
	    "",
	    "a text",
	    whole.substr(0, 300),
	    whole.substr(0, whole.size() - 40),
	    badCorner,
	    with("Materials/Cloth", "Materials/Lost"),
	    with("\"NORMAL\": 1, ", ""),
	    with("\"bufferView\": 0, \"byteOffset\": 0", "\"bufferView\": 9, \"byteOffset\": 0"),
	    with("\"count\": 3, \"type\": \"VEC3\"", "\"count\": 300, \"type\": \"VEC3\""),
	    with("\"joints\": [1, 2]", "\"joints\": [1]"),
	    with("{\"nodes\": [0]}", "{\"nodes\": [5]}"),
	    with("\"mesh\": 0, \"skin\": 0", "\"children\": [0]"),
	};
	for (std::size_t i = 0; i < files.size(); ++i)
	{
		const LogLines log;
		const std::string name = "Damaged" + std::to_string(i);
		const std::shared_ptr<Mesh> mesh = Load(name, files[i]);
		EXPECT_TRUE(mesh->Vertices().empty());
		EXPECT_TRUE(mesh->Parts().empty());
		EXPECT_THAT(log.Complaints(), testing::ElementsAre(testing::HasSubstr(name + ".glb can't be loaded: "))) << i;
	}
}

// Servers open no window.
TEST_F(ModelTest, IsNotLoadedWithoutAWindow)
{
	Window::Close();
	const LogLines log;
	const std::shared_ptr<Mesh> mesh = Load("Triangle", "damaged");
	EXPECT_EQ(mesh->Bounds().HalfExtents, Vector3());
	auto& renderer = SceneObject::Create("Box").AddComponent<MeshRenderer>();
	renderer.SetMesh(mesh);
	renderer.SetSharedMaterial(Resources::Load<Material>("Materials/Cloth"));
	EXPECT_EQ(renderer.MaterialInstances().size(), 1u);
	EXPECT_THAT(log.Complaints(), testing::IsEmpty());
}
