// What the sketchbook writes and reads: drawings as JSON, their previews as PNG. The inputs are those that the other
// programs were measured with, left in $ANCHORS_BUILD.
#include <cstdio>
#include <cstdlib>

#include "Benchmarks/Figure.h"
#include "Engine/Data/Files.h"
#include "Engine/Graphics/Bitmap.h"
#include "Game/DrawingLibrary/Records/DrawingData.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"

namespace quenrel {
namespace {

std::string Input(const std::string& name) {
    const char* folder = std::getenv("ANCHORS_BUILD");
    return Files::Read(Path(folder ? folder : "/tmp/anchors-build") / name);
}

void Json() {
    const std::string text = Input("drawing.json");
    const auto drawing = JsonConvertor::DeserializeEngineObject<DrawingData>(text);
    std::string written = JsonConvertor::SerializeEngineObject(drawing);
    Anchors::SayRate("json_write", written.size(), [&] {  // into a buffer that is there already, as the others do
        written.clear();
        AppendJson(written, drawing, {.decimals = 4});
    });
    Anchors::SayRate("json_read", text.size(),
                     [&] { benchmark::DoNotOptimize(JsonConvertor::DeserializeEngineObject<DrawingData>(text)); });
}
const Anchors kJson("json", Json);

Bitmap ReadPicture(const std::string& ppm) {
    int width = 0, height = 0, start = 0;
    std::sscanf(ppm.c_str(), "P6 %d %d 255%n", &width, &height, &start);
    Bitmap bitmap(width, height);
    const auto* rgb = reinterpret_cast<const uint8_t*>(ppm.data() + start + 1);
    for (int y = height - 1; y >= 0; --y) {
        for (int x = 0; x < width; ++x, rgb += 3) bitmap.At(x, y) = {rgb[0], rgb[1], rgb[2], 255};
    }
    return bitmap;
}

void Png() {
    for (const int side : {256, 700}) {
        const Bitmap picture = ReadPicture(Input("picture-" + std::to_string(side) + ".ppm"));
        const std::string figure = "png_" + std::to_string(side) + "_level6";
        Anchors::SayMilliseconds(figure, [&] { benchmark::DoNotOptimize(EncodePng(picture)); });
        Anchors::Say(figure + "_size", static_cast<double>(EncodePng(picture).size()) / 1024, "KiB");
    }
}
const Anchors kPng("png", Png);

}  // namespace
}  // namespace quenrel
