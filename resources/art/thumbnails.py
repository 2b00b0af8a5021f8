"""Makes the small copy of each background that the settings show: thumbnails.py FOLDER"""

import sys
from pathlib import Path

from PIL import Image, ImageOps

SIZE = (296, 168)


def main(folder):
    (folder / "thumbnails").mkdir(exist_ok=True)
    for path in sorted(folder.glob("*.png")):
        small = ImageOps.fit(Image.open(path).convert("RGB"), SIZE, Image.LANCZOS)
        small.save(folder / "thumbnails" / path.name, optimize=True)


if __name__ == "__main__":
    main(Path(sys.argv[1]))
