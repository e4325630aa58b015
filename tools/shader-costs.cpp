// Compiles shaders into Vulkan pipelines and prints what the driver reports about each: its name, then the busy cycles
// of the fragment shader per 64 pixels, its registers, and the busy cycles of the vertex shader per 64 vertices. For
// tools/shader-costs, which sets the environment in which AMD's driver needs no graphics card.
#define VULKAN_HPP_DISPATCH_LOADER_DYNAMIC 1
#include <vulkan/vulkan.hpp>

#include <cstdio>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string>
#include <vector>

VULKAN_HPP_DEFAULT_DISPATCH_LOADER_DYNAMIC_STORAGE

namespace
{

constexpr std::uint32_t BLOCKS = 16; // uniform blocks; textures follow

vk::UniqueShaderModule Load(vk::Device inDevice, const std::string& inFile)
{
	std::ifstream stream(inFile, std::ios::binary);
	const std::string bytes{std::istreambuf_iterator<char>(stream), {}};
	return inDevice.createShaderModuleUnique({{}, bytes.size(), reinterpret_cast<const std::uint32_t*>(bytes.data())});
}

vk::UniqueDevice CreateDevice(vk::Instance inInstance)
{
	const float priority = 1.0f;
	const vk::DeviceQueueCreateInfo queue({}, 0, 1, &priority);
	const char* const extensions[] = {VK_KHR_PIPELINE_EXECUTABLE_PROPERTIES_EXTENSION_NAME,
	                                  VK_EXT_VERTEX_INPUT_DYNAMIC_STATE_EXTENSION_NAME};
	const vk::StructureChain features(vk::DeviceCreateInfo({}, queue, {}, extensions),
	                                  vk::PhysicalDeviceVulkan13Features().setDynamicRendering(true),
	                                  vk::PhysicalDevicePipelineExecutablePropertiesFeaturesKHR(true),
	                                  vk::PhysicalDeviceVertexInputDynamicStateFeaturesEXT(true));
	return inInstance.enumeratePhysicalDevices().at(0).createDeviceUnique(features.get());
}

vk::UniquePipelineLayout CreateLayout(vk::Device inDevice, vk::UniqueDescriptorSetLayout& outBindings)
{
	std::vector<vk::DescriptorSetLayoutBinding> bindings;
	for (std::uint32_t i = 0; i < BLOCKS * 2; ++i)
	{
		const auto type = i < BLOCKS ? vk::DescriptorType::eUniformBuffer : vk::DescriptorType::eCombinedImageSampler;
		bindings.emplace_back(i, type, 1, vk::ShaderStageFlagBits::eAllGraphics);
	}
	outBindings = inDevice.createDescriptorSetLayoutUnique({{}, bindings});
	return inDevice.createPipelineLayoutUnique({{}, *outBindings});
}

vk::UniquePipeline CreatePipeline(vk::Device inDevice, vk::PipelineLayout inLayout, const std::string& inName)
{
	const vk::UniqueShaderModule vertex = Load(inDevice, inName + ".vert.spv");
	const vk::UniqueShaderModule fragment = Load(inDevice, inName + ".frag.spv");
	const vk::PipelineShaderStageCreateInfo stages[] = {{{}, vk::ShaderStageFlagBits::eVertex, *vertex, "main"},
	                                                    {{}, vk::ShaderStageFlagBits::eFragment, *fragment, "main"}};
	const vk::DynamicState dynamic[] = {vk::DynamicState::eVertexInputEXT, vk::DynamicState::eViewportWithCount,
	                                    vk::DynamicState::eScissorWithCount};
	const vk::PipelineDynamicStateCreateInfo dynamicStates({}, dynamic);
	const vk::PipelineInputAssemblyStateCreateInfo triangles({}, vk::PrimitiveTopology::eTriangleList);
	const vk::PipelineViewportStateCreateInfo viewport;
	const auto raster = vk::PipelineRasterizationStateCreateInfo().setLineWidth(1.0f);
	const vk::PipelineMultisampleStateCreateInfo samples;
	const vk::PipelineDepthStencilStateCreateInfo depth({}, true, true, vk::CompareOp::eLess);
	using Channel = vk::ColorComponentFlagBits;
	const auto target = vk::PipelineColorBlendAttachmentState().setColorWriteMask(Channel::eR | Channel::eG |
	                                                                              Channel::eB | Channel::eA);
	const vk::PipelineColorBlendStateCreateInfo blend({}, false, {}, target);
	const vk::Format format = vk::Format::eR8G8B8A8Unorm;
	const vk::PipelineRenderingCreateInfo formats(0, format, vk::Format::eD32Sfloat);
	auto info =
	    vk::GraphicsPipelineCreateInfo(vk::PipelineCreateFlagBits::eCaptureStatisticsKHR, stages, nullptr, &triangles,
	                                   nullptr, &viewport, &raster, &samples, &depth, &blend, &dynamicStates, inLayout);
	return inDevice.createGraphicsPipelineUnique({}, info.setPNext(&formats)).value;
}

std::uint64_t Find(const std::vector<vk::PipelineExecutableStatisticKHR>& inAll, const std::string& inName)
{
	for (const vk::PipelineExecutableStatisticKHR& statistic : inAll)
	{
		if (inName == statistic.name.data())
		{
			return statistic.value.u64;
		}
	}
	throw std::runtime_error("This driver doesn't report '" + inName + "'");
}

} // namespace

int main(int inCount, char** inNames)
{
	VULKAN_HPP_DEFAULT_DISPATCHER.init(vkGetInstanceProcAddr);
	const vk::ApplicationInfo version(nullptr, 0, nullptr, 0, VK_API_VERSION_1_3);
	const vk::UniqueInstance instance = vk::createInstanceUnique({{}, &version});
	VULKAN_HPP_DEFAULT_DISPATCHER.init(*instance);
	const vk::UniqueDevice device = CreateDevice(*instance);
	VULKAN_HPP_DEFAULT_DISPATCHER.init(*device);
	vk::UniqueDescriptorSetLayout bindings;
	const vk::UniquePipelineLayout layout = CreateLayout(*device, bindings);
	for (int i = 1; i < inCount; ++i)
	{
		const vk::UniquePipeline pipeline = CreatePipeline(*device, *layout, inNames[i]);
		const auto ask = [&](std::uint32_t inStage) {
			return device->getPipelineExecutableStatisticsKHR({*pipeline, inStage});
		};
		const auto vertex = ask(0);
		const auto fragment = ask(1);
		std::printf("%s %llu %llu %llu\n", inNames[i],
		            static_cast<unsigned long long>(Find(fragment, "Inverse Throughput")),
		            static_cast<unsigned long long>(Find(fragment, "VGPRs")),
		            static_cast<unsigned long long>(Find(vertex, "Inverse Throughput")));
	}
}
