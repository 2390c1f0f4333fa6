#pragma once

#include <cstdlib>

#include "../ui/UiFixture.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/scene/Templates.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick {

/// A screen of the menu, with a profile as the service sends it, but without a service behind it. With
/// PICTURES set to a folder, the tests leave what they see there.
class SocialTest : public UiTest {
  protected:
    SocialTest() {
        world.SetSceneReader(ReadSceneFile);
        service = SceneObject::Create("Service")->AddComponent<Skerrow>();
        SetProfile({});
    }

    /// Friends as the service writes them: "status;id;name;avatar;lobby;room".
    void SetProfile(const std::vector<std::string>& friends, int requests = 0) {
        JsonList list;
        for (const std::string& text : friends) list.push_back(text);
        service->Profile().SetAll(JsonMap{{ServiceProtocol::Profile::Id, "p1"},
                                          {ServiceProtocol::Profile::Name, "Me"},
                                          {ServiceProtocol::Profile::Avatar, ""},
                                          {ServiceProtocol::Profile::Friends, list},
                                          {ServiceProtocol::Profile::Lobby, nullptr},
                                          {ServiceProtocol::Profile::Requests, requests}});
    }

    /// A tab of the menu, placed as the menu does.
    template <class Tab>
    Ref<Tab> LoadTab(const char* scene) {
        Scene::LoadAdditive(scene);
        for (int i = 0; i < 100 && !Scene::IsLoaded(scene); i++) Frame();
        const Ref<Tab> tab = SceneObject::FindAnywhere<Tab>();
        tab->GetTransform()->SetParent(root, false);
        return tab;
    }

    void TakePicture(const std::string& name) {
        const char* const folder = std::getenv("PICTURES");
        if (!folder) return;
        const Screen& screen = Device::Current().screen;
        GraphicsDevice device(screen.width, screen.height);
        Frame(2);
        WritePictureFile(std::string(folder) + "/" + name + ".png", device.Screen().Read());
    }

    Ref<Skerrow> service;
};

}  // namespace Vornhelm::Tarnwick
