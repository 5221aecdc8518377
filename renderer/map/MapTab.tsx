const MapTab = () => null;

export default MapTab;
