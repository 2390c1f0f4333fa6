#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// The player's statistics for one weapon.
class WeaponStatsView : public View {
    REFLECTED(WeaponStatsView, View)

  public:
    class Entry {
      public:
        using ParametersRef = AssetRef<Tarnwick::Inventory::WeaponParameters>;

        /// Throws ArgumentNullError if there are no parameters. The accuracy is in percent.
        Entry(ParametersRef parameters, int kills, float accuracy);

        const ParametersRef& Parameters() const { return _parameters; }
        int Kills() const { return _kills; }
        float Accuracy() const { return _accuracy; }

      private:
        ParametersRef _parameters;
        int _kills;
        float _accuracy;
    };

    using View::Show;
    /// The first position is 0, and is shown as 1.
    void Show(int position, const Entry& entry);

  private:
    Ref<Image> _image;
    Ref<Image> _glowImage;
    Ref<Label> _name, _kills, _accuracy;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
