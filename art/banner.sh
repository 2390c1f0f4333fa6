#!/usr/bin/env bash
# Composes the picture of the promotion from other pictures of the game. Needs ImageMagick.
set -euo pipefail
cd "$(dirname "$0")/../assets"

# Weapon, size, turn, place from the middle.
weapon() {
  echo "( Weapons/$1/$1_Preview.png -resize $2 -background none -rotate $3
    ( +clone -background #FFC860 -shadow 70x9+0+0 ) +swap -background none -layers merge +repage )
    -gravity center -geometry $4 -composite"
}

# shellcheck disable=SC2046 # words are meant to be split
convert Pictures/Backgrounds/Splash.jpg -resize 1248x576^ -gravity center -extent 1024x576 \
  -blur 0x7 -modulate 62,110 \
  \( -size 1024x576 radial-gradient:'#FFD98A'-'#0D1622' -evaluate multiply 0.9 \) -compose softlight -composite \
  -compose over \
  $(weapon AWM 560 -14 -240-150) $(weapon M4 480 14 +262-150) \
  $(weapon P90 380 12 -340+70) $(weapon Deagle 300 -12 +345+70) \
  \( Pictures/Items/OriginCase.png -resize 400x400 \) -gravity center -geometry +0+60 -composite \
  -strip -quality 88 Services/Banner.jpg
